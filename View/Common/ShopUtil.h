#pragma once

#include <cstdint>
#include <string>

// How coins look everywhere: "2 500", and the pile or bundle that goes with the amount.
class ShopUtil {
public:
    static std::string GetCoinAmountLabel(int64_t amount);
    static const char* GetShopCoinImage(int64_t amount);
    static std::string GetShopBundleCoinImage(int64_t amount);
    static std::string GetShopBundleVfx(int64_t amount);  // a template
};
