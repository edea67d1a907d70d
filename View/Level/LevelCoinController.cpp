#include "View/Level/LevelCoinController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "Model/Level/LevelModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Level/LevelViewController.h"
#include "View/Rewards/CoinsAmountFlyoutComponent.h"

COMPONENT(LevelCoinController, LevelPart, coinsDisplay, collectingEffectController, bonusComponent, flyoutHolder, OnCoinClicked)

void LevelCoinController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    WalletModel::Instance().WalletUpdated.Subscribe(*this, &LevelCoinController::UpdateView);
}

// During the level, the counter shows the player's coins together with those that the level has earned. But in a bonus level the earned
// coins are the goal, and are only counted there.
void LevelCoinController::UpdateView() {
    // coinsDisplay subtracts _pendingCoins from its count until these coins fly there. Remove those that an undo has taken back.
    std::erase_if(_pendingCoins, [](auto& entry) { return entry.first->IsUndone; });

    auto& engine = _levelViewController->SolitaireEngine();
    bool hasLostCoins = engine.CoinsEarned < _previousCoinsEarned;
    _previousCoinsEarned = engine.CoinsEarned;
    if (hasLostCoins)
        collectingEffectController->FinishAllFlights();  // an undo has taken back some coins, maybe while they were flying

    bool isLevelOver = _levelViewController->IsSettled();
    if (!isLevelOver) {
        bool areCoinsGoal = engine.LevelConfig().LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
        coinsDisplay->SetCount(WalletModel::Instance().Coins() + (areCoinsGoal ? 0 : engine.CoinsEarned));
        return;
    }

    // After a win, don't change the counter: the coins are added at home.
    auto& result = LevelModel::Instance().LevelFinishedArgs;
    bool isLost = result && !result->Won;
    if (isLost)
        coinsDisplay->SetCount(WalletModel::Instance().Coins());
}

// Returns the coins that a move has earned: from a played card, or from a full streak bar whose reward is coins.
int32_t LevelCoinController::CoinsOf(BaseUserAction& move) {
    if (auto* play = dynamic_cast<PlayRegularCardAction*>(&move))
        return play->BonusCoins;

    auto* streak = dynamic_cast<StreakAction*>(&move);
    bool bringsCoins = streak && streak->Reward && streak->Reward->type == StreakRewardType::Coins;
    return bringsCoins ? streak->Reward->amount : 0;
}

// The level already has the coins of this move. Leaves them out of the counter until Collect() lets them fly there.
void LevelCoinController::OnBeforeStartViewAction(BaseUserAction& action) {
    int32_t coins = CoinsOf(action);
    if (coins > 0 && !action.IsUndone)
        _pendingCoins[&action] = collectingEffectController->itemDisplayer->HoldBack(coins);
}

// The player has filled a streak bar: its coins fly to the counter, where their amount appears, for example "+40".
void LevelCoinController::Collect(StreakAction& streak, Vector3 position) {
    auto coins = _pendingCoins.extract(&streak);
    if (!coins)
        return;
    collectingEffectController->CollectItemAtPosition(std::move(coins.mapped()), position);

    auto flyout = SceneObject::FromTemplate(bonusComponent, flyoutHolder);
    flyout->Get<CoinsAmountFlyoutComponent>()->SetAmount(CoinsOf(streak));
    float counterX = collectingEffectController->itemDisplayer->Object().WorldRect().Centre().x;
    flyout->SetPosition({counterX, flyoutHolder->Position().y});
}

void LevelCoinController::CollectBonusPlayCard(PlayRegularCardAction& play, Vector3 position) {
    if (auto coins = _pendingCoins.extract(&play))
        collectingEffectController->CollectItemAtPosition(std::move(coins.mapped()), position);
}

void LevelCoinController::OnCoinClicked() { _levelViewController->OpenShop(PaymentReason::InLevelShop); }
