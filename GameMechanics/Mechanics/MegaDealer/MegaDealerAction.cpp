#include "GameMechanics/Mechanics/MegaDealer/MegaDealerAction.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/MegaDealer/MegaDealer.h"
#include "GameMechanics/SolitaireEngine.h"

MegaDealerAction::MegaDealerAction(::MegaDealer& dealer) : StepAction(dealer), MegaDealer(dealer) {}

// Deals new cards to random places on the table. The dealer's own random generator chooses the area, and that of the level the place in it.
// Keep the order for each card, because saved seeds depend on it: area, x, y, rank.
void MegaDealerAction::Step(SolitaireEngine& engine) {
    auto& settings = MegaDealer.SettingsInfo;
    SeedBefore = MegaDealer.RandomnessProvider.Seed();

    std::vector<CardSettingsInfo> cards(static_cast<size_t>(settings.NumCards));
    List<CardSettingsInfo*> records;
    for (auto& card : cards) {
        card.CardType = settings.SpawnCardType;
        auto& area = *MegaDealer.RandomnessProvider.GetRandom(settings.spawnRects);
        card.position = CardUtil::GetRandomPlace(engine.RandomnessProvider, area);
        // New cards get the next ranks that are left for the stock. StrictlyColor cards have a rank, too, although IsWithRank() returns
        // false for them, because effects that change or hide a rank can't lie on them.
        if (card.IsWithRank() || card.CardType == CardType::StrictlyColor)
            card.RiggedCard = engine.StockController.PopRankInfo();
        records.push_back(&card);
    }
    CreatedCards = CardUtil::SpawnCards(engine, this, records);

    ++MegaDealer.CounterCap;  // the dealer waits one move longer each time
    MegaDealer.Counter = MegaDealer.CounterCap;
}

bool MegaDealerAction::IsAnimating(const TableElement& element) const { return HasUndo() && &element == &MegaDealer; }

void MegaDealerAction::OnFinish() {
    for (auto& created : CreatedCards)
        created.Card->Marked = false;
}

BaseUndoAction* MegaDealerAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<MegaDealerUndoAction>(*this); }

void MegaDealerUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    --Step.MegaDealer.CounterCap;
    Step.MegaDealer.RandomnessProvider.OverrideSeed(Step.SeedBefore);
    CardUtil::RemoveSpawnedCards(engine, *this, Step.CreatedCards);

    for (auto& created : Step.CreatedCards)
        if (created.Card->CardType() == CardType::Regular)
            engine.StockController.AddSuitToPool(created.Card->AsRanked()->RankInfo);
}
