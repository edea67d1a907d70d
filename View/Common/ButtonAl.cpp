#include "View/Common/ButtonAl.h"

#include "Engine/Effects/LoadingCircle.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"

COMPONENT(ButtonAl, Button, scaleOnClick, scaleTo, scaleTarget, scaleDuration, backgroundImage, soundClick, vibrate, Title)

void ButtonAl::OnCreated() { _originalScale = ScaledObject()->LocalScale(); }

// Shrinks even if the button can't be clicked, because buttons look like soft cushions.
void ButtonAl::OnPress(const Touch&) {
    if (scaleOnClick)
        Tween::Scale(ScaledObject(), _originalScale * scaleTo, scaleDuration);
}

void ButtonAl::OnRelease(const Touch&) {
    if (scaleOnClick)
        Tween::Scale(ScaledObject(), _originalScale, scaleDuration);
}

// Plays a sound and vibrates, unless the button can't be clicked now.
void ButtonAl::OnClick(const Touch& touch) {
    bool isInteractable = IsInteractable();  // the click itself may change that
    Button::OnClick(touch);
    if (!isInteractable)
        return;
    AudioManager::Instance().PlaySfx(soundClick);
    if (vibrate)
        VibrationManager::Vibrate();
}

// While the button waits for the server, it can't be clicked and shows a loading animation instead of its contents.
void ButtonAl::SetWaiting(bool isWaiting) {
    bool wasWaiting = static_cast<bool>(_loadingFlower);
    if (isWaiting == wasWaiting)
        return;

    interactable = !isWaiting;
    if (isWaiting) {
        for (auto& part : Object().Children())
            if (part->IsActiveSelf())
                _hiddenParts.push_back(part);
        _loadingFlower = SceneObject::FromTemplate("UI/Common/LoadingFlower", Object());
        _loadingFlower->Get<LoadingCircle>()->patience = 0;  // show it at once, because it replaces the text of the button
    } else {
        _loadingFlower->Destroy();
    }

    for (auto& part : _hiddenParts)
        if (part)
            part->SetActive(!isWaiting);
    if (!isWaiting)
        _hiddenParts.clear();
}

void ButtonAl::OnDestroyed() {
    if (scaleTarget)
        Tween::KillAll(*scaleTarget);
    Tween::KillAll(Object());
}
