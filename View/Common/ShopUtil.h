#pragma once

#include <cstdint>
#include <string>

// How coins look everywhere: "2 500", and the pile or bundle that goes with the amount. And what costs real money.
class ShopUtil {
public:
    static std::string GetCoinAmountLabel(int64_t amount);
    // As the store says it: "1,99 €". Of a product that the store doesn't know (yet) the price in dollars; "-": nobody knows it.
    static std::string GetPriceLabel(std::string_view productId, std::string_view inDollars = "{0}$");
    static const char* GetShopCoinImage(int64_t amount);
    static std::string GetShopBundleCoinImage(int64_t amount);
    static std::string GetShopBundleVfx(int64_t amount);  // a template
};
