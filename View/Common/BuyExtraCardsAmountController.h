#pragma once

#include "Engine/Images/AtlasImage.h"

// Shows how many extra cards a purchase brings. If there are more than usual, an animation adds the difference.
class BuyExtraCardsAmountController : public Component {
public:
    Ref<AtlasImage> imgAmount, newImgAmount;
    Ref<SceneObject> wildcard;         // shown if a wildcard comes with the cards; may be empty
    Ref<SceneObject> newAmountHolder;  // shows the difference; if empty, there is no animation
    float initialDelay = 0.4f;

    static std::string GetAmountImageSpriteName(int amount);
    void SetAmount(int amount, bool showWildcard);
    void ShowWithNewAmount(int amount, bool showWildcard);
    void ResetAnimation();

private:
    void OnStarted() override;
    void ShowAmount(int amount);
    Routine Animate(int difference);

    Vector3 _newAmountHolderLocPos;  // where the animation begins
    int _amount = 0;
    bool _animated = false;  // the animation is over; it is only shown once
    RunningRoutine _animation;
};
