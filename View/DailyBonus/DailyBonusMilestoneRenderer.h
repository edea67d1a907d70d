#pragma once

#include "Engine/Particles/Particles.h"
#include "Engine/Text/Label.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "View/Common/SwayAnimation.h"

// A tag on the bar, and above it the button tin that is opened after so many days. A tap tells what is in it.
class DailyBonusMilestoneRenderer : public Component {
public:
    Ref<Label> lblDay;
    Ref<SceneObject> checkImage, giftHolder, lid;
    Ref<SwayAnimation> giftAnimator;
    Ref<Particles> giftParticle;

    void SetData(const DailyMilestoneSettings& settings, int claimedDays);
    void ShowDays(int claimedDays);
    const DailyMilestoneSettings& Settings() const { return _dailyMilestoneSettings; }

    // The tin comes forward, into the middle of the stage, and opens. It stays there until it is put back.
    Routine ClaimFlow(Ref<SceneObject> stage);
    void PutGiftBack();

private:
    void OnCreated() override;
    void OnClick();

    DailyMilestoneSettings _dailyMilestoneSettings;
    int _daysLeft = 0;
    Vector2 _giftPlace;
    Vector3 _giftScale;
};
