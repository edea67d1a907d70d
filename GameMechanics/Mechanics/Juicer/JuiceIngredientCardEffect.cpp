#include "GameMechanics/Mechanics/Juicer/JuiceIngredientCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardSettingsInfo.h"

#include <algorithm>

CARD_EFFECT(JuiceIngredient, JuiceIngredientCardEffect)

void JuiceIngredientCardEffect::AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (DeliveryAction::IsTaking(owner, *MyCard))
        MyCard->Controller.Make<JuiceIngredientEffectAction>(*this).FollowFrom(owner, actions);
}

namespace {
bool CanBePlayed(const CardSettingsInfo& card) {
    switch (card.CardType) {
    case CardType::FanCard:
    case CardType::ExtraCards:
    case CardType::PropellerCard:
    case CardType::PairCard:
    case CardType::CardCollector: return false;
    default: return std::all_of(card.RandomCardOptions.begin(), card.RandomCardOptions.end(), CanBePlayed);
    }
}
}  // namespace

std::string JuiceIngredientCardEffect::Validate(const CardEffectSettings&, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    return CanBePlayed(owner) ? "" : "Fruit can only be placed on cards that are played!";
}
