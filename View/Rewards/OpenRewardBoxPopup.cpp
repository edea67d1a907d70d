#include "View/Rewards/OpenRewardBoxPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(OpenRewardBoxPopup, Popup, boxImage, chestFlip, jumpEndPosition, rewardLabel, tapToContinue, OnTapToContinue)

// Shows a gift box. When the player taps it, another popup shows the gifts.
Ref<OpenRewardBoxPopup> OpenRewardBoxPopup::Show(std::string_view spriteName, Ref<RewardHeader> header, const Rewards& rewards,
                                                 bool flipHorizontal) {
    auto popup = FromTemplate<OpenRewardBoxPopup>("UI/Popup/OpenRewardBoxPopup");
    popup->_sourceHeader = header;
    popup->_rewards = rewards;
    if (header)
        popup->_heldGifts = header->HoldBack(rewards);  // the player already has them, but the counters must not show them yet

    popup->boxImage->SetSprite(spriteName);
    popup->chestFlip->horizontal = flipHorizontal;
    popup->rewardLabel->SetAlpha(0);
    popup->tapToContinue->SetAlpha(0);

    popup->StartRoutine(popup->ShowBox());
    return popup;
}

// The box jumps forward and grows. Only then can it be opened.
Routine OpenRewardBoxPopup::ShowBox() {
    co_await Seconds(0.5);
    Tween::Scale(boxImage->Object(), 1.75f, 0.4f);
    co_await Tween::Jump(boxImage->Object(), jumpEndPosition->Position(), 420, 1, 0.7f);

    _canClaimRewards = true;
    rewardLabel->Fade(1, 0.3f);
    TweenExtensions::DOSafeFade(tapToContinue, 1, 0.3f);
}

// The player opens the gift box. Another popup shows the gifts.
void OpenRewardBoxPopup::OnTapToContinue() {
    if (!_canClaimRewards)
        return;

    auto rewards = _rewards;
    auto header = _sourceHeader;
    _heldGifts = {};  // until now, the counters have left out these gifts; the next popup does this itself
    Close();
    if (!rewards.empty())
        RewardsPopup::Show(rewards, header);
}
