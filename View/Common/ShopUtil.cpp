#include "View/Common/ShopUtil.h"

#include "Model/Payments/PaymentModel.h"
#include "Services/Store/ProductCatalogue.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

// Returns the number with spaces between the thousands, for example "2 500".
std::string ShopUtil::GetCoinAmountLabel(int64_t amount) {
    auto text = std::to_string(amount);
    size_t firstDigit = amount < 0 ? 1 : 0;

    // Insert a space before each group of three digits, beginning with the last group.
    size_t position = text.size();
    while (position > firstDigit + 3) {
        position -= 3;
        text.insert(position, 1, ' ');
    }
    return text;
}

// Returns the price from the store, in the player's currency. Until the store has answered, returns the usual price in dollars.
std::string ShopUtil::GetPriceLabel(std::string_view productId, std::string_view inDollars) {
    if (auto* product = PaymentModel::Instance().GetByProductId(productId))
        return product->localizedPrice;

    auto* definition = PaymentModel::FindDefinedProduct(productId);
    if (!definition)
        return "-";
    return StringExtensions::SwapPlaceholders(inDollars, {Compose(definition->baseValueInDollars)});
}

const char* ShopUtil::GetShopCoinImage(int64_t amount) {
    if (amount < 50000)
        return "reward_coins_1";
    if (amount < 60000)
        return "reward_coins_2";
    return "reward_coins_3";
}

// Returns which of six pictures shows this amount of coins. Larger amounts have larger pictures.
static int BundleNumber(int64_t amount) {
    int bundle = 1;
    for (int64_t minAmount : {5000, 10000, 25000, 50000, 65000})
        if (amount >= minAmount)
            ++bundle;
    return bundle;
}

std::string ShopUtil::GetShopBundleCoinImage(int64_t amount) { return Compose("base_offer_coin_bundle_", BundleNumber(amount)); }
std::string ShopUtil::GetShopBundleVfx(int64_t amount) { return Compose("Vfx/Shop/ShopBundleVfx", BundleNumber(amount)); }
