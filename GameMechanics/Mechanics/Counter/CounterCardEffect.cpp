/*
 * Shifts the rank of an open card on the table as moves are made, and puts it back on undo.
 * PrepareForUserAction has to run before the move and OnUserAction after it, since the second
 * relies on what the first has noted.
 */
#include "GameMechanics/Mechanics/Counter/CounterCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

CARD_EFFECT(Counter, CounterCardEffect)

void CounterCardEffect::OnInitialized() {
    // The direction is drawn here, not at each move, and replaces the one in the settings.
    if (MySettings.IsRandomCounter)
        MySettings.Increment = MyCard->Controller.RandomnessProvider.NextBoolean();
}

bool CounterCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && MyCard->IsOpen(); }

std::string CounterCardEffect::Describe() const { return Compose(MySettings.Increment ? "up by " : "down by ", MySettings.CounterValue); }

bool CounterCardEffect::IsApplicableOnCard(Card& card) const { return card.AsRanked(); }

// After the move, a card that it has just uncovered would already look open and would be counted.
void CounterCardEffect::PrepareForUserAction(BaseUserAction&) { _wasOpen = MyCard->IsOpen(); }

// Changes the rank of the card by one or two with each move, always up or always down. The move that uncovers the card doesn't count.
void CounterCardEffect::OnUserAction(BaseUserAction& action) {
    auto* card = MyCard->AsRanked();
    if (!_wasOpen || !IsActive() || !card || !card->RankInfo)
        return;

    // Saved before SetRank, so undo restores this very rank and needn't step backwards.
    _undoLog.SaveOldValue(action, card->RankInfo);
    auto rank = card->RankInfo;
    // With CounterValue 2 and Increment false, a 9 becomes 8 and then 7.
    for (int step = 0; step < MySettings.CounterValue; ++step)
        rank = MySettings.Increment ? SuitHelper::NextCard(rank) : SuitHelper::PrevCard(rank);
    card->SetRank(rank);
}

void CounterCardEffect::OnUndoAction(BaseUndoAction& undo) {
    if (auto rank = _undoLog.Restore(undo))
        MyCard->AsRanked()->SetRank(*rank);
}

std::string CounterCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    if (settings.CounterValue <= 0)
        return "Counter value must be greater than 0";
    if (settings.CounterValue > 2)
        return "Counter Value must not be bigger than 2";
    if (!owner.IsWithRank())
        return Compose("Counter Effect can not be set on ", NameOf(owner.CardType));
    return {};
}
