#include "GameMechanics/Mechanics/MomsGift/MomsGiftLevelController.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

LEVEL_RULE(MomsGiftLevelController, LevelRulePlace::MomsGift)

void MomsGiftLevelController::OnStockGenerated() {
    auto& config = Engine.LevelConfig();
    if (!config.HasMomGift())
        return;
    for (auto& reward : config.MomsGiftLevelStarter->Rewards)
        if (reward.RewardType == MomsGiftRewardType::ExtraCard)
            _startingExtraCardsCount +=
                static_cast<int>(Engine.StockController.GenerateCardsToStock(reward.Amount, CardsSource::MomsGift, false, true).size());
}

// The level's own first cards lie on those that were given: the player sees as many come as there are more.
void MomsGiftLevelController::OnDealt() {
    auto& stock = Engine.StockController;
    for (int i = std::max(0, stock.CardCount() - _startingExtraCardsCount); i < stock.CardCount(); ++i)
        _startExtraCards.push_back(stock.GetCardByIndex(i));
}
