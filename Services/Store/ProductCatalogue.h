#pragma once

#include "Services/Bundles/DataAssetSettings.h"

struct ProductDefinition {
    std::string Id;
    std::string PlatformId;  // in every store: settings and events name this one
    double baseValueInDollars = 0;
    RECORD(ProductDefinition, Id, PlatformId, baseValueInDollars)
};

// Everything that is sold for real money. What a setting or an event sells must stand here, or nobody can buy it.
struct ProductCatalogue : DataAssetSettings<ProductCatalogue> {
    std::vector<ProductDefinition> Products;
    RECORD(ProductCatalogue, Products)

    const ProductDefinition* Find(std::string_view productId) const;  // by one of the two ids
    std::string ValidateSettings() const;
};
