#include "GameMechanics/Mechanics/MagicArea/MagicAreaAction.h"

#include "GameMechanics/Mechanics/Domino/DominoCard.h"
#include "GameMechanics/Mechanics/MagicArea/MagicArea.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Restacking.h"

MagicAreaAction::MagicAreaAction(::MagicArea& area) : StepAction(area), MagicArea(area) {}

// After every few moves, all open cards on the MagicArea get the next ranks of its own deck.
void MagicAreaAction::Step(SolitaireEngine&) {
    IndexBefore = MagicArea.CurrentIndex;  // the last rank of this deck that was used; an undo returns to it
    // A card with a scarf is still in the table while it is being played. It must not change any more.
    auto* playedCard = Restacking::FindPlayedCard(Parent);
    for (auto* card : MagicArea.MyCards()) {
        if (!card->InTable() || !card->IsOpen() || card == playedCard)
            continue;
        auto& cardWithRank = *card->AsRanked();
        PreviousRanks.push_back({&cardWithRank, cardWithRank.GetFullCardRankInfo()});
        MagicArea.AssignNewRank(cardWithRank);
    }
    MagicArea.Counter = MagicArea.SettingsInfo.counter;  // moves until the next time
}

void MagicAreaUndoAction::ExecuteLogic(SolitaireEngine&) {
    Step.MagicArea.CurrentIndex = Step.IndexBefore;
    for (auto& [card, before] : Step.PreviousRanks) {
        card->SetRank(before.Main);
        if (card->CardType() == CardType::Domino)
            static_cast<DominoCard*>(card)->OtherRank = before.Secondary;
    }
}

BaseUndoAction* MagicAreaAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<MagicAreaUndoAction>(*this); }
