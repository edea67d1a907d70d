#include "View/Common/ShopUtil.h"

#include "Model/Payments/PaymentModel.h"
#include "Services/Store/ProductCatalogue.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

std::string ShopUtil::GetCoinAmountLabel(int64_t amount) {
    auto text = std::to_string(amount);
    size_t sign = amount < 0;
    for (size_t place = text.size(); place > sign + 3;)
        text.insert(place -= 3, 1, ' ');
    return text;
}

std::string ShopUtil::GetPriceLabel(std::string_view productId, std::string_view inDollars) {
    if (auto* product = PaymentModel::Instance().GetByProductId(productId))
        return product->localizedPrice;
    auto* definition = PaymentModel::FindDefinedProduct(productId);
    return definition ? StringExtensions::SwapPlaceholders(inDollars, {Compose(definition->baseValueInDollars)}) : "-";
}

const char* ShopUtil::GetShopCoinImage(int64_t amount) {
    return amount < 50000 ? "reward_coins_1" : amount < 60000 ? "reward_coins_2" : "reward_coins_3";
}

static int BundleOf(int64_t amount) {
    int bundle = 1;
    for (int64_t least : {5000, 10000, 25000, 50000, 65000})
        bundle += amount >= least;
    return bundle;
}

std::string ShopUtil::GetShopBundleCoinImage(int64_t amount) { return Compose("base_offer_coin_bundle_", BundleOf(amount)); }
std::string ShopUtil::GetShopBundleVfx(int64_t amount) { return Compose("Vfx/Shop/ShopBundleVfx", BundleOf(amount)); }
