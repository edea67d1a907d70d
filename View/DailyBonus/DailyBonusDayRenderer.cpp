#include "View/DailyBonus/DailyBonusDayRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "View/Rewards/RewardRenderer.h"

#include <algorithm>

COMPONENT(DailyBonusDayRenderer, Component, titleParams, checkImage, rewardHolder, imgClaimedBg, rewardCanvas, currentReward)

// Shows a day of the calendar with its gifts. Earlier days have a check mark, and today's gifts have a light behind them.
void DailyBonusDayRenderer::SetData(const DailyRewardSettings& settings, int currentDay) {
    bool isClaimed = settings.Day < currentDay;
    titleParams->SetParameter("day", std::to_string(settings.Day));
    checkImage->SetActive(isClaimed);
    rewardCanvas->alpha = isClaimed ? ClaimedAlpha : 1;
    imgClaimedBg->SetAlpha(isClaimed ? 1 : 0);

    _gifts = RewardRenderer::MakeAll(settings.Rewards, rewardHolder);
    auto giftCount = static_cast<float>(std::max<size_t>(1, _gifts.size()));
    auto availableSize = rewardHolder->Size();
    float giftSize = std::min(availableSize.y, availableSize.x / giftCount);
    for (auto& gift : _gifts) {
        gift->Object().SetSize({giftSize, giftSize});
        gift->ShowSingleUnit = false;  // no "x1"
        gift->Refresh();

        bool isToday = settings.Day == currentDay;
        if (isToday) {
            auto light = SceneObject::FromTemplate(currentReward, gift->Object());
            light->MoveToBack();
            _currentRewards.push_back(light);
        }
    }
}

// Collects the gifts of this day: their lights go out, the gifts fly off one by one, and a check mark appears.
Routine DailyBonusDayRenderer::ClaimFlow() {
    auto& lights = _currentRewards;
    for (auto& light : lights)
        Tween::Scale(light, 0, 0.2f).OnComplete({*light, [light] { light->Destroy(); }});
    lights.clear();

    // Copies of the gifts rise and fade. They appear 0.05 seconds apart, and rise 0.1 seconds apart.
    float secondsBeforeRising = 0;
    for (auto& gift : std::vector(_gifts)) {
        gift->FlyReward(Object(), 0.5f, secondsBeforeRising);
        co_await Seconds(0.05);
        secondsBeforeRising += 0.05f;
    }

    checkImage->SetActive(true);
    checkImage->SetLocalScale(0);
    co_await TweenExtensions::DOFullScale(checkImage, Vector3::All(1.05f), 0.2f, 0.1f);
    TweenExtensions::DoGroupFade(rewardCanvas, ClaimedAlpha, 0.4f);
    TweenExtensions::DOSafeFade(imgClaimedBg, 1, 0.4f);
}
