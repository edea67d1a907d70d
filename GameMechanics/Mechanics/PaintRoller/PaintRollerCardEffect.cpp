#include "GameMechanics/Mechanics/PaintRoller/PaintRollerCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Utility/Log.h"

CARD_EFFECT(PaintRoller, PaintRollerCardEffect)

void PaintRollerCardEffect::OnInitialized() { _deck.Shuffle(MyCard->Controller.RandomnessProvider); }

bool PaintRollerCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && MyCard->IsOpen(); }

std::string PaintRollerCardEffect::Describe() const { return Compose("next rank ", _deck.Next()); }

bool PaintRollerCardEffect::IsApplicableOnCard(Card& card) const { return card.AsRanked(); }

void PaintRollerCardEffect::OnUserAction(BaseUserAction& action) {
    auto* card = MyCard->AsRanked();
    if (card && IsActive())
        _deck.AssignNextRank(action, *card);
}

void PaintRollerCardEffect::OnUndoAction(BaseUndoAction& undo) {
    if (auto* card = MyCard->AsRanked())
        _deck.Restore(undo, *card);
}

std::string PaintRollerCardEffect::Validate(const CardEffectSettings&, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    if (!owner.IsWithRank())
        return "Shifter can be placed only on Regular Card!";
    if (owner.ContainsEffect(CardEffectType::Counter) || owner.ContainsEffect(CardEffectType::MagicBox))
        return "You can not stack Paint Roller with other Rank Changing effects!";
    return {};
}
