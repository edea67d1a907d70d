#include "GameMechanics/Data/CardEffectSettings.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"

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
