#pragma once

#include "Engine/Particles/Particles.h"
#include "Engine/Text/Label.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "View/Common/SwayAnimation.h"

// A gift on the progress bar, drawn as a tin, which opens after a certain number of collected days. A tap shows what is inside.
class DailyBonusMilestoneRenderer : public Component {
public:
    Ref<Label> lblDay;
    Ref<SceneObject> checkImage, giftHolder, lid;
    Ref<SwayAnimation> giftAnimator;
    Ref<Particles> giftParticle;

    void SetData(const DailyMilestoneSettings& settings, int claimedDays);
    void ShowDays(int claimedDays);
    const DailyMilestoneSettings& Settings() const { return _dailyMilestoneSettings; }

    // Moves the gift into the middle of `stage` and opens it. The gift stays there until MoveGiftBack() is called.
    Routine ClaimFlow(Ref<SceneObject> stage);
    void MoveGiftBack();

private:
    void OnCreated() override;
    void OnClick();

    DailyMilestoneSettings _dailyMilestoneSettings;
    int _daysLeft = 0;
    Vector2 _giftPosition;
    Vector3 _giftScale;
};
