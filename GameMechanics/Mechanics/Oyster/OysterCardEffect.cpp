#include "GameMechanics/Mechanics/Oyster/OysterCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/CoverCardAction.h"
#include "Utility/Log.h"

CARD_EFFECT(Oyster, OysterCardEffect)

OysterCardEffect::OysterCardEffect(CardEffectSettings& settings, Card& card)
    : CoverCardEffect(settings, card),
      _cycleCounter(settings.Parameter) {
    LayerCount = 1;
}

void OysterCardEffect::OnInitialized() {
    if (MySettings.isRandomColor)
        MySettings.CardFiltersList.CardFilters = {MyCard->Controller.RandomnessProvider.GetRandomFilter(MySettings.RandomCardFilterType)};
}

bool OysterCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable(); }

std::string OysterCardEffect::Describe() const { return IsPacked() ? "closed" : Compose("open for ", _cycleCounter); }

bool OysterCardEffect::CanPlayOnCard(Card& card) {
    auto& conditions = MySettings.CardFiltersList;
    return conditions.CardFilters.empty() || CardUtil::IsWildcardOrMatching(card, conditions);
}

void OysterCardEffect::OnUndo() {
    LayerCount = 1;
    _cycleCounter = InitialCounter();
}

// This effect is ivy on a card. Once the player has removed the ivy, it grows back with each move, until it covers the card again. The move
// that removes it (a CoverCardAction) doesn't count.
void OysterCardEffect::OnUserAction(BaseUserAction& action) {
    auto* cardAction = action.AsCardAction();
    bool isRemovingThisIvy = cardAction && &cardAction->BaseCard == MyCard && dynamic_cast<CoverCardAction*>(cardAction);
    bool coversCard = IsPacked();
    bool isCardGone = !IsActive();  // it has left the table, or another move is taking it
    if (isRemovingThisIvy || coversCard || isCardGone)
        return;

    _undoLog.SaveOldValue(action, {LayerCount, _cycleCounter});
    --_cycleCounter;
    if (_cycleCounter <= 0) {
        LayerCount = 1;
        _cycleCounter = InitialCounter();
    }
}

void OysterCardEffect::OnUndoAction(BaseUndoAction& undo) {
    if (auto oldState = _undoLog.Restore(undo)) {
        LayerCount = oldState->layers;
        _cycleCounter = oldState->cycle;
    }
}

std::string OysterCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo&) {
    constexpr int OysterDefinedParameter = 6;
    if (settings.Parameter <= 0)
        return "Parameter (Cycle Count) should be greater than zero";
    if (settings.Parameter != OysterDefinedParameter)
        return Compose("We always use value ", OysterDefinedParameter, " for Oyster parameter!");
    return {};
}
