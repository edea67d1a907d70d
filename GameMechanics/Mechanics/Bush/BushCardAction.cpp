#include "GameMechanics/Mechanics/Bush/BushCardAction.h"

#include "GameMechanics/CardEffects/EffectGiver.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Bush/BushElement.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

BushCardAction::BushCardAction(BushElement& bush, Card* playedCard)
    : Bush(bush),
      PlayedCard(playedCard),
      RandomBefore(bush.RandomnessProvider) {}

// A card on the bush was played (PlayedCard), so the bush throws ivy (the Oyster effect) onto a random other card. With its last card, the
// bush leaves the table, and throws more ivy if ExplodeOnEnd is set. If PlayedCard is null, this move only removes the bush.
void BushCardAction::ExecuteLogic(SolitaireEngine& engine) {
    RandomBefore = Bush.RandomnessProvider;
    List<Card*, 16> targets;
    if (PlayedCard) {  // even if the bush throws no ivy below: saved seeds depend on how often it shuffles
        targets = FindTargetCards(engine);
        Bush.RandomnessProvider.Shuffle(targets);
    }

    int ivyCount = 1;
    // Check again: since this move was created, new cards may have come onto the bush, or another move may have removed the bush.
    if (Bush.InTable() && !Bush.HasCards()) {
        _hasLeft = true;
        BlockingCards = engine.RemoveElementFromTable(Bush);
        if (Bush.SettingsInfo.ExplodeOnEnd)
            ivyCount += Bush.SettingsInfo.OysterExplosion;
    }

    // PlayedCard may also have been taken by a booster, a copter or the like. Then the bush throws no ivy.
    bool isPlayedByPlayer = Parent && !Parent->IsChildAction();
    if (!isPlayedByPlayer)
        return;
    auto ivy = CardEffectSettings::CreateDefaultSettings(CardEffectType::Oyster);
    ivy.Parameter = Bush.SettingsInfo.OysterParemeter;
    for (size_t i = 0; i < std::min(targets.size(), static_cast<size_t>(ivyCount)); ++i)
        AcquiredEffects.push_back(AcquiredEffect(*targets[i], ivy));
}

void BushCardAction::FindAutoCompletedActions(SolitaireEngine& engine) { AddActionsOfUncovered(engine, BlockingCards); }

// Returns the cards onto which a bush can throw ivy: open cards that lie on no bush themselves. Leaves out marked cards, which another move
// is about to take.
List<Card*, 16> BushCardAction::FindTargetCards(SolitaireEngine& engine) {
    List<Card*, 16> targets;
    for (auto* card : engine.TableController.GetTableCards()) {
        if (card->CardType() != CardType::Regular || !card->IsOpen() || card->Marked)
            continue;
        bool isOnBush = card->GetEffect(CardEffectType::BushEffect);
        if (!isOnBush && !HasHinderingEffect(*card, EffectGiver::Bush))
            targets.push_back(card);
    }
    return targets;
}

bool BushCardAction::IsAnimating(const TableElement& element) const { return !IsUndone && &element == &Bush; }

BaseUndoAction* BushCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<BushCardUndoAction>(*this); }

void BushCardUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (size_t i = Step.AcquiredEffects.size(); i-- > 0;)
        Step.AcquiredEffects[i].Undo();
    if (Step.HasLeft())
        engine.ReturnElementToTable(Step.Bush, Step.BlockingCards);
    Step.Bush.RandomnessProvider = Step.RandomBefore;
}
