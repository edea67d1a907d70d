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

void LevelCoinController::UpdateView() {
    std::erase_if(_paying, [](auto& earned) { return earned.first->IsTakenBack; });
    auto& engine = _levelViewController->SolitaireEngine();
    if (std::exchange(_earned, engine.CoinsEarned) > engine.CoinsEarned)
        collectingEffectController->LandAll();  // an undo has taken back some coins, maybe while they were flying
    bool areGoal = engine.LevelConfig().LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
    if (!_levelViewController->IsSettled())
        coinsDisplay->SetCount(WalletModel::Instance().Coins() + (areGoal ? 0 : engine.CoinsEarned));
    else if (auto& result = LevelModel::Instance().LevelFinishedArgs; result && !result->Won)
        coinsDisplay->SetCount(WalletModel::Instance().Coins());  // after a win, don't change the counter: the coins are added at home
}

int32_t LevelCoinController::CoinsOf(BaseUserAction& move) {
    if (auto* play = dynamic_cast<PlayRegularCardAction*>(&move))
        return play->BonusCoins;
    auto* streak = dynamic_cast<StreakAction*>(&move);
    return streak && streak->Reward && streak->Reward->type == StreakRewardType::Coins ? streak->Reward->amount : 0;
}

void LevelCoinController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (int32_t coins = CoinsOf(action); coins > 0 && !action.IsTakenBack)
        _paying[&action] = collectingEffectController->itemDisplayer->HoldBack(coins);
}

void LevelCoinController::Collect(StreakAction& streak, Vector3 position) {
    auto earned = _paying.extract(&streak);
    if (!earned)
        return;
    collectingEffectController->CollectItemAtPosition(std::move(earned.mapped()), position);
    auto flyout = SceneObject::FromTemplate(bonusComponent, flyoutHolder);
    flyout->Get<CoinsAmountFlyoutComponent>()->SetAmount(CoinsOf(streak));
    float counter = collectingEffectController->itemDisplayer->Object().WorldRect().Centre().x;
    flyout->SetPosition({counter, flyoutHolder->Position().y});
}

void LevelCoinController::CollectBonusPlayCard(PlayRegularCardAction& play, Vector3 position) {
    if (auto earned = _paying.extract(&play))
        collectingEffectController->CollectItemAtPosition(std::move(earned.mapped()), position);
}

void LevelCoinController::OnCoinClicked() { _levelViewController->OpenShop(PaymentReason::InLevelShop); }
