#pragma once

#include "Model/Payments/PaymentResolverManager.h"

// The models that sell something for real money. If several sell a product, the first of them does.
enum class PaymentResolverOrder {
    ShopModel,
    BattlePassModel,
    CardTreasuryOfferModel,
    MarketModel,
    ThreeWayOfferModel,
    OnePlusOneOfferModel,
    PiggyBankModel,
    LuckyGuessEventModel,
    BlackJackModel,
};

// Registers such a model, at the end of its .cpp: PAYMENT_RESOLVER(PiggyBankModel)
#define PAYMENT_RESOLVER(Class)                 \
    static const bool resolvesPayments##Class = \
        PaymentResolverManager::Register(PaymentResolverOrder::Class, []() -> IPaymentResolver& { return Class::Instance(); });
