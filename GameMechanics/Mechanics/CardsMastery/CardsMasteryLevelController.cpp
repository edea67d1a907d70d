#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "Utility/Log.h"

LEVEL_RULE(CardsMasteryLevelController, LevelRulePlace::CardsMastery)

CardsMasteryLevelController::CardsMasteryLevelController(SolitaireEngine& engine) : LevelRule(engine) {
    CardFilter.TargetColor = engine.LevelConfig().LevelLiveEvents.CardMastery.TargetColor;
}

std::string CardsMasteryLevelController::Describe() const { return Compose("mastery points ", TotalClaimedPoints); }

// Each card brings one point, or as many as its rank. A card without a rank, for example a joker, then brings 10.
int32_t CardsMasteryLevelController::GetPoints(Card& card) const {
    if (Engine.LevelConfig().LevelLiveEvents.CardMastery.PointCountType == PointCountType::CardCount)
        return 1;
    auto* cardWithRank = card.AsRanked();
    return cardWithRank && cardWithRank->RankInfo ? cardWithRank->RankInfo.Rank : 10;
}

// While the Favorite Color event (CardMastery) runs, each played card of its colour brings points.
void CardsMasteryLevelController::OnUserAction(BaseUserAction& action) {
    if (!Engine.LevelConfig().LevelLiveEvents.CardMastery.IsEnabled)
        return;

    LastClaimedPoints = 0;
    auto* play = action.AsCardAction();
    if (!play || !play->Success() || !play->ImpactCardMastery())
        return;
    auto* filterable = play->BaseCard.AsFilterable();
    if (!filterable || !filterable->IsMatching(CardFilter))
        return;

    BaseCard = &play->BaseCard;
    LastClaimedPoints = GetPoints(*BaseCard);
    _totals.SaveOldValue(action, TotalClaimedPoints);
    TotalClaimedPoints += LastClaimedPoints;
}

void CardsMasteryLevelController::OnUndoAction(BaseUndoAction& undo) {
    if (_totals.Restore(undo, TotalClaimedPoints))
        LastClaimedPoints = 0;
}
