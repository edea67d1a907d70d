#pragma once

#include "Engine/Text/Label.h"

// A text such as "+40" that rises and fades where the player has won something.
class CoinsAmountFlyoutComponent : public Component {
public:
    Ref<Label> countLabel;
    float startDelay = 0.2f;
    bool autoStartAnimation = true, autoDestroy = true;  // both are false for objects from a pool

    void SetAmount(int32_t amount);
    void SetAmount(std::string_view value) { countLabel->SetText(value); }
    Routine AnimationFlow();  // hides the text first, so it can run again after an interruption

private:
    void OnCreated() override { Hide(); }
    void OnStarted() override;
    void OnUpdate() override;
    void Hide();
};
