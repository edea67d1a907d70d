#include "View/Common/ToggleControl.h"

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Common/UIOverlap.h"

COMPONENT(UISwipeInput, Component, minSwipeDistance, swipeUp, swipeRight, swipeDown, swipeLeft)
COMPONENT(ToggleControl, UISwipeInput, holder, toggle, onSprite, offSprite, heightOffset, vertical, duration, easeAnimation, soundName,
          vibrate, grayscaleImages)

void UISwipeInput::OnDragBegin(const Touch& touch) {
    _posIn = touch.start;
    swipeStart.Raise(_posIn);
}

// Raises the event for the direction of a swipe. A long swipe raises it again and again, so subscribers must expect repeated events.
void UISwipeInput::OnDrag(const Touch& touch) {
    auto movement = touch.position - _posIn;
    if (_isPaused || movement.Length() < minSwipeDistance)
        return;

    _hasSwiped = true;  // so this touch isn't a tap
    bool isHorizontal = std::abs(movement.x) > std::abs(movement.y);
    if (isHorizontal)
        (movement.x > 0 ? swipeRight : swipeLeft).Raise();
    else
        (movement.y > 0 ? swipeUp : swipeDown).Raise();
}

// A switch with a knob: a swipe up, or to the right, switches it on.
void ToggleControl::OnCreated() {
    toggle->SetLocalPosition(KnobPosition());
    UpdateTrack();

    auto& swipeToOn = vertical ? swipeUp : swipeRight;
    auto& swipeToOff = vertical ? swipeDown : swipeLeft;
    swipeToOn.Subscribe(*this, &ToggleControl::OnSwipeUp);
    swipeToOff.Subscribe(*this, &ToggleControl::OnSwipeDown);
}

// Returns where the knob is now: at the upper or right end of the track if the switch is on, otherwise at the other end.
Vector3 ToggleControl::KnobPosition() const {
    auto distanceFromMiddle = (holder->Size() - toggle->SizeDelta()) * 0.5f;
    float direction = _on ? 1.0f : -1.0f;
    if (vertical)
        return {0, direction * (distanceFromMiddle.y - heightOffset)};
    return {direction * distanceFromMiddle.x, 0};
}

void ToggleControl::UpdateTrack() {
    if (onSprite.empty())
        return;
    if (auto image = holder->Find<AtlasImage>())
        image->SetSprite(_on ? onSprite : offSprite);
}

void ToggleControl::SetIsOn(bool isOn) {
    if (isOn != _on)
        SwitchToggle();
}

void ToggleControl::ShowSaved(bool isOn) {
    _on = isOn;
    Tween::KillAll(*toggle);
    toggle->SetLocalPosition(KnobPosition());
    UpdateTrack();
    UpdateGrayscaleInstant();
}

// Switches on or off, and moves the knob to the other end. The images in grayscaleImages are grey while the switch is off.
void ToggleControl::SwitchToggle() {
    _on = !_on;
    UpdateTrack();

    Tween::KillAll(*toggle);
    Tween::LocalMove(toggle, KnobPosition(), duration).Ease(easeAnimation);
    for (auto& image : grayscaleImages) {
        image->mode = _on ? ColourMode::None : ColourMode::Grayscale;
        TweenExtensions::DoEffectFactor(image, _on ? 0 : GrayscaleFactor, 0.4f);
    }

    OnToggle.Raise(*this, _on);
    if (!soundName.empty())
        AudioManager::Instance().PlaySfx(soundName);
    if (vibrate)
        VibrationManager::Vibrate();
}

void ToggleControl::UpdateGrayscaleInstant() {
    for (auto& image : grayscaleImages) {
        image->mode = _on ? ColourMode::None : ColourMode::Grayscale;
        image->effectFactor = _on ? 0 : GrayscaleFactor;
    }
}

// Only a tap on the knob switches. A touch that was a swipe has already done so.
void ToggleControl::OnClick(const Touch& touch) {
    if (!HasSwiped() && UIOverlap::IsPositionInsideRect(*toggle, touch.position))
        SwitchToggle();
}
