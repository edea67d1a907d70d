#include "GameMechanics/Mechanics/MomsGift/MomsGiftLevelController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

LEVEL_RULE(MomsGiftLevelController, LevelRulePlace::MomsGift)

// Mom's Gift, a bonus for wins in a row, brings more cards in the stock, more copters as the reward of a streak, or streaks that need fewer
// cards.
void MomsGiftLevelController::OnStockGenerated() {
    auto& config = Engine.LevelConfig();
    if (!config.HasMomGift())
        return;

    auto& streak = Engine.Rule<StreakController>();
    for (auto& reward : config.MomsGiftLevelStarter->Rewards) {
        switch (reward.RewardType) {
        case MomsGiftRewardType::ExtraCard: {
            auto cards =
                Engine.StockController.GenerateCardsToStock(reward.Amount, CardsSource::MomsGift, /*randomize=*/false, /*addOnEnd=*/true);
            _startingExtraCardsCount += static_cast<int>(cards.size());
            break;
        }
        case MomsGiftRewardType::ExtraPropeller: streak.ExtraPropellerAmount += reward.Amount; break;
        case MomsGiftRewardType::LessStreak: streak.ReducedStreakSize += reward.Amount; break;
        }
    }
}

// The rigged cards of the level lie on top of the cards that the gift has added. So the screen shows the top cards of the stock as the
// gift, as many as were added.
void MomsGiftLevelController::OnDealt() {
    auto& stock = Engine.StockController;
    int firstExtraCard = std::max(0, stock.CardCount() - _startingExtraCardsCount);
    for (int i = firstExtraCard; i < stock.CardCount(); ++i)
        _startExtraCards.push_back(stock.GetCardByIndex(i));
}
