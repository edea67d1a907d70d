#include "GameMechanics/Mechanics/Ice/FreezeCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

CARD_EFFECT(Freeze, FreezeCardEffect)

bool FreezeCardEffect::CanPlayOnCard(Card& card) { return MyCard->CanPlayOnOtherCard(card, false); }

// Returns a fault for the designer of the level, or an empty text. Parameter is the number of layers of ice.
std::string FreezeCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    if (settings.Parameter <= 0)
        return "Parameter is zero for FreezeSettings";
    if (settings.Parameter > 2)
        return "Parameter for FreezeEffect is greater than maximum (2)";
    if (owner.CardType == CardType::PairCard)
        return "Freeze can not be put on Pair Card!";
    if (owner.CardType == CardType::PropellerCard || owner.CardType == CardType::ZeppelinCard)
        return "Freeze can not be put on Propeller Card!";
    return {};
}
