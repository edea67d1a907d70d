#pragma once

#include <cstdint>
#include <string>

// Returns the texts and pictures for amounts of coins, for example "2 500", and the texts for prices in real money.
class ShopUtil {
public:
    static std::string GetCoinAmountLabel(int64_t amount);
    // Returns the price as the store writes it: "1,99 €". If the store doesn't know the product (yet), returns the price in dollars from
    // the ProductCatalogue, or "-" if the product isn't there either.
    static std::string GetPriceLabel(std::string_view productId, std::string_view inDollars = "{0}$");
    static const char* GetShopCoinImage(int64_t amount);
    static std::string GetShopBundleCoinImage(int64_t amount);
    static std::string GetShopBundleVfx(int64_t amount);  // returns the path of a template
};
