#include "View/PiggyBank/PiggyBankRewardPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/PiggyBank/PiggyBankState.h"
#include "Model/Payments/PaymentModel.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/CollectionVisualSettings.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"

COMPONENT(PiggyBankRewardPopup, Popup, title, piggyBankImage, particleHolder, celebrateVfx, parentRewardHolder, coinReward, lblClaim,
          OnBackgroundClicked)

// Shows the coins from a piggy bank that the player has just bought. The counter of coins leaves them out until the popup is closed.
Ref<PiggyBankRewardPopup> PiggyBankRewardPopup::Show(const PiggyBankLevel& level, Ref<RewardHeader> header) {
    if (auto openPopup = PopupManager::Instance().GetPopup<PiggyBankRewardPopup>())
        return openPopup;

    PaymentModel::Instance().MarkSeen();  // this popup shows what was bought, so the home screen must not show it again
    auto popup = FromTemplate<PiggyBankRewardPopup>("UI/Popup/HomeScreen/PiggyBank/PiggyBankRewardPopup");
    popup->_header = header;
    popup->_coins = level.goal;
    if (header)
        popup->_heldGifts = header->HoldBack({level.Reward()});

    popup->piggyBankImage->SetSprite(Compose("piggy_bank_lvl", level.level));
    popup->coinReward->SetText("0");
    popup->title->Object().SetActive(false);

    // Celebrate() lets these parts grow, one after the other.
    for (auto& part : {Ref<SceneObject>(popup->piggyBankImage->Object()), popup->particleHolder, popup->parentRewardHolder,
                       Ref<SceneObject>(popup->lblClaim->Object())})
        part->SetLocalScale(0);
    return popup;
}

// Shows the title, the piggy bank, the number of its coins and the hint to tap, one after the other. Only then a tap closes the popup.
Routine PiggyBankRewardPopup::Celebrate() {
    Finally allowClosing([this] { _canClose = true; });

    co_await Seconds(0.1);
    VibrationManager::Vibrate();
    title->Object().SetActive(true);
    title->PlayAnimation();
    co_await Seconds(0.5);

    VibrationManager::Vibrate();
    Tween::Scale(piggyBankImage->Object(), 1, 0.5f);
    co_await Seconds(0.6);

    VibrationManager::Vibrate();
    celebrateVfx->SetActive(true);
    SceneObject::FromTemplate(CollectionVisualSettings::Instance().GetRarityVfx(CollectionSetRarity::Common), particleHolder);
    co_await Tween::Scale(particleHolder, 1, 0.8f);

    VibrationManager::Vibrate();
    co_await TweenExtensions::DOFullScale(parentRewardHolder, Vector3::All(1.1f), 0.2f, 0.1f);
    AudioManager::Instance().PlaySfx("count_coins");
    co_await TweenExtensions::AnimateProgress(*this, 0, _coins, 0.8f,
                                              {*this, [this](int coins) { coinReward->SetText(ShopUtil::GetCoinAmountLabel(coins)); }});

    VibrationManager::Vibrate();
    co_await TweenExtensions::DOFullScale(lblClaim->Object(), Vector3::All(1.1f), 0.2f, 0.1f);
}

// Closes the popup and lets the coins fly to the counter. During the celebration, a tap only sounds as on any button.
void PiggyBankRewardPopup::OnBackgroundClicked() {
    AudioManager::Instance().PlaySfx("default_button");
    VibrationManager::Vibrate();
    if (!_canClose)
        return;

    if (_header)
        _header->PopCoins(std::move(_heldGifts.coins));  // the coins that the counter has left out so far
    Close();
}
