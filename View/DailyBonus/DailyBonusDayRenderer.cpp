#include "View/DailyBonus/DailyBonusDayRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "View/Rewards/RewardRenderer.h"

#include <algorithm>

COMPONENT(DailyBonusDayRenderer, Component, titleParams, checkImage, rewardHolder, imgClaimedBg, rewardCanvas, currentReward)

void DailyBonusDayRenderer::SetData(const DailyRewardSettings& settings, int currentDay) {
    bool isClaimed = settings.Day < currentDay;
    titleParams->SetParameter("day", std::to_string(settings.Day));
    checkImage->SetActive(isClaimed);
    rewardCanvas->alpha = isClaimed ? ClaimedAlpha : 1;
    imgClaimedBg->SetAlpha(isClaimed ? 1 : 0);

    _cells = RewardRenderer::MakeAll(settings.Rewards, rewardHolder);
    auto cellCount = static_cast<float>(std::max<size_t>(1, _cells.size()));
    auto availableSize = rewardHolder->Size();
    float cellSize = std::min(availableSize.y, availableSize.x / cellCount);
    for (auto& cell : _cells) {
        cell->Object().SetSize({cellSize, cellSize});
        cell->ShowSingleUnit = false;
        cell->Refresh();

        bool isToday = settings.Day == currentDay;
        if (isToday) {
            auto light = SceneObject::FromTemplate(currentReward, cell->Object());
            light->MoveToBack();
            _currentRewards.push_back(light);
        }
    }
}

Routine DailyBonusDayRenderer::ClaimFlow() {
    for (auto& light : _currentRewards)
        Tween::Scale(light, 0, 0.2f).OnComplete({*light, [light] { light->Destroy(); }});
    _currentRewards.clear();

    float delay = 0;
    for (auto& cell : std::vector(_cells)) {
        cell->FlyReward(Object(), 0.5f, delay);
        co_await Seconds(0.05);
        delay += 0.05f;
    }

    checkImage->SetActive(true);
    checkImage->SetLocalScale(0);
    co_await TweenExtensions::DOFullScale(checkImage, Vector3::All(1.05f), 0.2f, 0.1f);
    TweenExtensions::DoGroupFade(rewardCanvas, ClaimedAlpha, 0.4f);
    TweenExtensions::DOSafeFade(imgClaimedBg, 1, 0.4f);
}
