#include "GameMechanics/Mechanics/Box/MagicBoxCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Utility/Log.h"

CARD_EFFECT(MagicBox, MagicBoxCardEffect)

bool MagicBoxCardEffect::IsApplicableOnCard(Card& card) const { return card.AsRanked(); }

std::string MagicBoxCardEffect::Describe() const { return Compose(BoxCardEffect::Describe(), ", next rank ", _deck.Next()); }

void MagicBoxCardEffect::OnInitialized() {
    BoxCardEffect::OnInitialized();
    _deck.Shuffle(MyCard->Controller.RandomnessProvider);
}

void MagicBoxCardEffect::OnUserAction(BaseUserAction& action) {
    bool wasOpen = IsOpen();
    BoxCardEffect::OnUserAction(action);
    if (wasOpen && !IsOpen())
        _deck.AssignNextRank(action, *MyCard->AsRanked());
}

void MagicBoxCardEffect::OnUndoAction(BaseUndoAction& undo) {
    BoxCardEffect::OnUndoAction(undo);
    _deck.Restore(undo, *MyCard->AsRanked());
}

std::string MagicBoxCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level,
                                         const CardSettingsInfo& owner) {
    if (!owner.IsWithRank())
        return "Magic Box can be placed only on Card with Rank!";
    return BoxCardEffect::Validate(settings, level, owner);
}
