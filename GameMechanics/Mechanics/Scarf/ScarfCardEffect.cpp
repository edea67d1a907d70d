#include "GameMechanics/Mechanics/Scarf/ScarfCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"

CARD_EFFECT(Scarf, ScarfCardEffect)

bool ScarfCardEffect::OverrideBaseAction() const { return MyCard->InTable(); }

BaseUserAction* ScarfCardEffect::CreateOverrideBaseAction() { return &MyCard->Controller.Make<ScarfCardAction>(*this, *MyCard); }

void ScarfCardEffect::OnInitialized() {
    auto* card = MyCard->AsRanked();
    auto color = card ? card->GetCardColor() : std::nullopt;
    if (color)
        MySettings.CardFiltersList.CardFilters = {*color == CardColor::Red ? CardUtil::RedColorFilter : CardUtil::BlackColorFilter};
}

bool ScarfCardEffect::CanPlayOnCard(Card& card) {
    return !MyCard->HasBlockingEffects() &&
           (card.CardType() == CardType::Wildcard || CardUtil::IsMatchingAny(card, MySettings.CardFiltersList));
}

bool ScarfCardEffect::CanBeUsedByBooster(RewardType booster) const { return booster != RewardType::HappyJoker; }

std::string ScarfCardEffect::Validate(const CardEffectSettings&, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    if (owner.CardType != CardType::Regular && owner.CardType != CardType::DoubleCard)
        return "Scarf Effect can only be placed on cards with Rank!";
    for (auto type : {CardEffectType::Counter, CardEffectType::MagicBox, CardEffectType::PaintRoller, CardEffectType::MagicPackedBox})
        if (owner.ContainsEffect(type))
            return "Scarf can not be on card with effects that changes rank";
    return {};
}
