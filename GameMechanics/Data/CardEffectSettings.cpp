#include "GameMechanics/Data/CardEffectSettings.h"

#include "GameMechanics/Data/CardSettingsInfo.h"

CardEffectSettings CardEffectSettings::CreateDefaultSettings(CardEffectType type) {
    CardEffectSettings settings;
    settings.EffectType = type;
    return settings;
}

std::string CardEffectSettings::Validation(const LevelSettingsInput& level, const CardSettingsInfo& owner) const {
    if (EffectType == CardEffectType::Freeze) {
        if (Parameter <= 0)
            return "Parameter is zero for FreezeSettings";
        if (Parameter > 2)
            return "Parameter for FreezeEffect is greater than maximum (2)";
        if (owner.CardType == CardType::PairCard)
            return "Freeze can not be put on Pair Card!";
        if (owner.CardType == CardType::PropellerCard || owner.CardType == CardType::ZeppelinCard)
            return "Freeze can not be put on Propeller Card!";
    }
    if (EffectType == CardEffectType::CardDealer)
        return owner.CardDealerOptions ? owner.CardDealerOptions->Validate(level)
                                       : "Invalid Card Dealer options. You need to populate them";
    return {};
}
