#include "View/BattlePass/BattlePassInLevel.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Shop/ShopBattlePassRenderer.h"
#include "View/Shop/ShopPopup.h"

#include <algorithm>

COMPONENT(BattlePassInLevel, LevelPart)
COMPONENT(BattlePassQuitOffer, QuitLevelOffer)

void BattlePassInLevel::Initialize(LevelViewController& level) {
    _level = level;
    BattlePassModel::Instance().OnBoughtPass.Subscribe(*this, &BattlePassInLevel::OnBoughtPass);
}

// Ignores a Season Pass that was sold without extra cards, or paid after the end of the level. Then the home screen shows the gifts.
void BattlePassInLevel::OnBoughtPass(const Rewards& rewards) {
    bool hasCards = std::any_of(rewards.begin(), rewards.end(), [](auto& reward) { return reward.RewardType == RewardType::ExtraCard; });
    if (!hasCards || _level->IsSettled())
        return;

    PaymentModel::Instance().MarkSeen();  // otherwise the home screen would show the gifts again
    StartRoutine(ContinueLevel(rewards));
}

// Shows the gifts that the player gets with the Season Pass, closes the popups that have sold it, and then adds the extra cards to the
// stock.
Routine BattlePassInLevel::ContinueLevel(Rewards rewards) {
    auto gifts = BattlePassModel::Instance().ClaimAllPremiumRewards();
    if (!gifts.empty())
        RewardsPopup::Show(gifts, {}, {.term = "BattlePass/battle_pass_title", .animate = false});

    auto& popups = PopupManager::Instance();
    if (auto quitPopup = popups.GetPopup<QuitLevelPopup>())
        quitPopup->Close();
    if (auto shop = popups.GetPopup<ShopPopup>())
        shop->Close();
    co_await NextFrame();  // the purchase is still being processed in this frame
    co_await Until([] { return PopupManager::Instance().NumOfPopups() == 0; });

    if (!_level->IsSettled())
        _level->stockViewController->AddPurchasedCards(rewards);
}

// Offers the Season Pass to a player who has run out of cards. Returns false if it isn't for sale.
bool BattlePassQuitOffer::Show(LevelViewController& level) {
    if (!BattlePassModel::Instance().HasOffer())
        return false;
    Object().Get<ShopBattlePassRenderer>()->Initialize(level);
    return true;
}
