#pragma once

#include "Engine/Particles/Particles.h"
#include "Engine/Text/Label.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "View/Common/SwayAnimation.h"

// A milestone of the progress bar, with the tin that opens after so many days. A tap shows what is inside.
class DailyBonusMilestoneRenderer : public Component {
public:
    Ref<Label> lblDay;
    Ref<SceneObject> checkImage, giftHolder, lid;
    Ref<SwayAnimation> giftAnimator;
    Ref<Particles> giftParticle;

    void SetData(const DailyMilestoneSettings& settings, int claimedDays);
    void ShowDays(int claimedDays);
    const DailyMilestoneSettings& Settings() const { return _dailyMilestoneSettings; }

    // Moves the tin into the middle of `stage` and opens it. It stays there until PutGiftBack().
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
