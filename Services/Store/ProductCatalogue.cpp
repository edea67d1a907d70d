#include "Services/Store/ProductCatalogue.h"

#include "Utility/Log.h"

const ProductDefinition* ProductCatalogue::Find(std::string_view productId) const {
    for (auto& product : Products)
        if (product.Id == productId || product.PlatformId == productId)
            return &product;
    return nullptr;
}

// Returns what is wrong with the list of products for real money, or an empty text.
std::string ProductCatalogue::ValidateSettings() const {
    for (auto& product : Products) {
        if (product.Id.empty() || product.PlatformId.empty() || product.baseValueInDollars <= 0)
            return Compose("The product \"", product.Id, "\" needs an id in the stores and a price!");
        bool isUnique = Find(product.Id) == &product && Find(product.PlatformId) == &product;
        if (!isUnique)
            return Compose("There are two products \"", product.Id, "\"!");
    }
    return "";
}
