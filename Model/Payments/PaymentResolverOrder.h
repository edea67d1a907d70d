#pragma once

#include "Model/Payments/PaymentResolverManager.h"

// The models that sell something for real money. If several models sell the same product, the first of them handles its purchases.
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

// Registers a model that sells for real money, at the end of its .cpp: PAYMENT_RESOLVER(PiggyBankModel)
#define PAYMENT_RESOLVER(Class)                 \
    static const bool resolvesPayments##Class = \
        PaymentResolverManager::Register(PaymentResolverOrder::Class, []() -> IPaymentResolver& { return Class::Instance(); });
