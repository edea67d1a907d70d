#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"

struct DailyRewardSettings;
class RewardRenderer;

// A day of the calendar with its gifts. Today's gifts have a light behind them.
class DailyBonusDayRenderer : public Component {
public:
    Ref<Label> titleParams;
    Ref<SceneObject> checkImage, rewardHolder;
    Ref<AtlasImage> imgClaimedBg;
    Ref<CanvasGroup> rewardCanvas;
    TemplateRef currentReward;  // the light behind a gift

    void SetData(const DailyRewardSettings& settings, int currentDay);
    Routine ClaimFlow();

private:
    static constexpr float ClaimedAlpha = 0.6f;

    std::vector<Ref<RewardRenderer>> _gifts;
    std::vector<Ref<SceneObject>> _currentRewards;  // the lights behind today's gifts
};
