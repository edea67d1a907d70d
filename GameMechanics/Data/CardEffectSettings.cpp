#include "GameMechanics/Data/CardEffectSettings.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"

RECORD_MEMBERS(GeneratorSettings, MaxTargets, Counter, EffectType, BlockerLayer, TargetColor, isRandomColor)
RECORD_MEMBERS(CardEffectSettings, EffectType, Parameter, BoxEffectSettings, Increment, IsRandomCounter, CounterValue, CardFiltersList,
               isRandomColor, RandomCardFilterType, RopeOwners, RopePointPosition, JuiceIngredientType, GeneratorSettings, AirplaneSettings,
               AirplaneColorsList, isVertical, MailBoxIngredientType)

CardEffectSettings CardEffectSettings::CreateDefaultSettings(CardEffectType type) {
    CardEffectSettings settings;
    settings.EffectType = type;
    return settings;
}

void CardEffectSettings::OnLevelSave() {
    if (EffectType == CardEffectType::PackedBox || EffectType == CardEffectType::MagicPackedBox)
        Parameter = 1;
}

std::string CardEffectSettings::Validation(const LevelSettingsInput& level, const CardSettingsInfo& owner) const {
    auto* kind = CardEffectFactory::Find(EffectType);
    return kind && kind->validate ? kind->validate(*this, level, owner) : std::string();
}
