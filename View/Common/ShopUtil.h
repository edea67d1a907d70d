#pragma once

#include "Utility/Living.h"

#include <cstdint>
#include <string>

class SceneObject;

// How coins look everywhere: "2 500", and the pile or bundle that goes with the amount.
class ShopUtil {
public:
    static std::string GetCoinAmountLabel(int64_t amount);
    static void OpenShop(Ref<SceneObject> price);  // for whoever lacks the coins to pay it
    static const char* GetShopCoinImage(int64_t amount);
    static std::string GetShopBundleCoinImage(int64_t amount);
    static std::string GetShopBundleVfx(int64_t amount);  // a template
};
