#pragma once

#include "Services/Bundles/DataAssetSettings.h"

struct ProductDefinition {
    std::string Id;
    std::string PlatformId;  // the id in every store; settings and events use this id
    double baseValueInDollars = 0;
    RECORD(ProductDefinition, Id, PlatformId, baseValueInDollars)
};

// All products that cost real money. A product that a setting or an event sells must be listed here, or players can't buy it.
struct ProductCatalogue : DataAssetSettings<ProductCatalogue> {
    std::vector<ProductDefinition> Products;
    RECORD(ProductCatalogue, Products)

    const ProductDefinition* Find(std::string_view productId) const;  // accepts an Id or a PlatformId
    std::string ValidateSettings() const;
};
