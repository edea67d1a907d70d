#pragma once

#include "Engine/Images/AtlasImage.h"

// How many extra cards a purchase brings. When it is more than usual, the difference is stitched on before the player's eyes.
class BuyExtraCardsAmountController : public Component {
public:
    Ref<AtlasImage> imgAmount, newImgAmount;
    Ref<SceneObject> wildcard;         // one comes along; optional
    Ref<SceneObject> newAmountHolder;  // carries the difference; without it nothing moves
    float initialDelay = 0.4f;

    static std::string GetAmountImageSpriteName(int amount);
    void SetAmount(int amount, bool showWildcard);
    void ShowWithNewAmount(int amount, bool showWildcard);
    void ResetAnimation();

private:
    void OnStarted() override;
    void ShowAmount(int amount);
    Routine Animate(int more);

    Vector3 _newAmountHolderLocPos;
    int _amount = 0;
    bool _animated = false;
    RunningRoutine _animating;
};
