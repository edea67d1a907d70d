#include "GameMechanics/Mechanics/Split/SplitCardAction.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/Split/SplitCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

// The player has played a split card. Two new cards appear, one on each side of its place. The sum of their ranks is the rank of the card.
// The ranks depend only on the card, so that playing it again after an undo brings the same cards.
void SplitCardAction::ExecuteLogic(SolitaireEngine& engine) {
    auto* card = SplitCardEffect.MyCard->AsRanked();
    if (!card)
        return;

    auto pairs = CardUtil::GetPossiblePairs(card->RankInfo.Rank);
    auto pair = pairs[static_cast<size_t>(card->Id) % pairs.size()];
    auto createHalf = [&](int rank, Vector2 offset) {
        auto half = card->SettingsInfo;
        half.CardSource = CardSource::None;
        half.BlockedBy.clear();
        half.EffectsList.clear();
        half.RiggedCard = CardRankInfo{rank, card->RankInfo.CardSuit};
        half.position += offset;
        return half;
    };
    auto offset = SplitCardEffect::OffsetOfFirstHalf(SplitCardEffect.MySettings);
    auto firstHalf = createHalf(pair.Rank1, offset);
    auto secondHalf = createHalf(pair.Rank2, -offset);
    Halves = CardUtil::SpawnCards(engine, this, {&firstHalf, &secondHalf});
}

void SplitCardAction::OnFinish() {
    for (auto& half : Halves)
        half.Card->Marked = false;
}

BaseUndoAction* SplitCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<SplitCardUndoAction>(*this); }

void SplitCardUndoAction::ExecuteLogic(SolitaireEngine& engine) { CardUtil::RemoveSpawnedCards(engine, *this, Step.Halves); }
