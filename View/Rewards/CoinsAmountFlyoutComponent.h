#pragma once

#include "Engine/Text/Label.h"

// "+40" that rises and fades where something was won.
class CoinsAmountFlyoutComponent : public Component {
public:
    Ref<Label> countLabel;
    float startDelay = 0.2f;
    bool autoStartAnimation = true, autoDestroy = true;  // both off for those that come from a pool

    void SetAmount(int32_t amount);
    void SetAmount(std::string_view value) { countLabel->SetText(value); }
    Routine AnimationFlow();  // begins hidden, however the last one ended

private:
    void OnCreated() override { Hide(); }
    void OnStarted() override;
    void OnUpdate() override;
    void Hide();
};
