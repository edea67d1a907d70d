#include "GameMechanics/Mechanics/Box/MagicPackedBox.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Box/MagicBoxCardEffect.h"

CARD_EFFECT(MagicPackedBox, MagicPackedBox)

void MagicPackedBox::OnInitialized() {
    PackedBox::OnInitialized();
    BoxCardEffect.OnInitialized();
}

std::string MagicPackedBox::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner) {
    if (auto fault = ValidateWrapping(settings, "Magic Packed Box", "Magic PackedBox"); !fault.empty())
        return fault;
    if (owner.ContainsEffect(CardEffectType::Box))
        return "Can not have MagicPacked Box and Box on same card!";
    if (owner.ContainsEffect(CardEffectType::MagicBox))
        return "Can not have MagicPacked Box and Magic Box on same card!";
    return MagicBoxCardEffect::Validate(settings, level, owner);
}
