#include "GameMechanics/Mechanics/Juicer/JuiceIngredientCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Juicer/JuicerSettings.h"
#include "Utility/Log.h"

#include <algorithm>

CARD_EFFECT(JuiceIngredient, JuiceIngredientCardEffect)

void JuiceIngredientCardEffect::AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (DeliveryAction::IsTaking(owner, *MyCard))
        MyCard->Controller.Make<JuiceIngredientEffectAction>(*this).AddAsFollowUp(owner, actions);
}

namespace {
// Returns whether this is a card that the player plays onto the waste pile. The other kinds act by themselves or take other cards. A random
// card becomes one of its options, so all of these must be such cards.
bool CanBePlayed(const CardSettingsInfo& card) {
    switch (card.CardType) {
    case CardType::FanCard:
    case CardType::ExtraCards:
    case CardType::PropellerCard:
    case CardType::ZeppelinCard:
    case CardType::PairCard:
    case CardType::CardCollector: return false;
    default: return std::all_of(card.RandomCardOptions.begin(), card.RandomCardOptions.end(), CanBePlayed);
    }
}
}  // namespace

// Returns a fault for the designer of the level, or an empty text. The level needs a juicer that collects this kind of fruit.
std::string JuiceIngredientCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level,
                                                const CardSettingsInfo& owner) {
    if (!CanBePlayed(owner))
        return "Fruit can only be placed on cards that are played!";

    auto fruit = settings.JuiceIngredientType;
    auto& elements = level.Board.allTableObjects;
    bool hasJuicer = std::any_of(elements.begin(), elements.end(), [&](auto& element) {
        return element->ElementType == TableElementType::Juicer && static_cast<const JuicerSettings&>(*element).IngredientType == fruit;
    });
    return hasJuicer ? std::string() : Compose("Missing Juicer for ingredient ", NameOf(fruit));
}
