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

void UISwipeInput::OnDrag(const Touch& touch) {
    auto way = touch.position - _posIn;
    if (_isPaused || way.Length() < minSwipeDistance)
        return;
    _hasSwiped = true;
    if (std::abs(way.x) > std::abs(way.y))
        (way.x > 0 ? swipeRight : swipeLeft).Raise();
    else
        (way.y > 0 ? swipeUp : swipeDown).Raise();
}

void ToggleControl::OnCreated() {
    toggle->SetLocalPosition(KnobPosition());
    UpdateTrack();
    (vertical ? swipeUp : swipeRight).Subscribe(*this, &ToggleControl::OnSwipeUp);
    (vertical ? swipeDown : swipeLeft).Subscribe(*this, &ToggleControl::OnSwipeDown);
}

Vector3 ToggleControl::KnobPosition() const {
    auto room = (holder->Size() - toggle->SizeDelta()) * 0.5f;
    float side = _on ? 1.0f : -1.0f;
    return vertical ? Vector3{0, side * (room.y - heightOffset)} : Vector3{side * room.x, 0};
}

void ToggleControl::UpdateTrack() {
    if (auto image = onSprite.empty() ? Ref<AtlasImage>() : holder->Find<AtlasImage>())
        image->SetSprite(_on ? onSprite : offSprite);
}

void ToggleControl::SetIsOn(bool isOn) {
    if (isOn != _on)
        SwitchToggle();
}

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
    if (!soundName.empty() && std::exchange(_initializedSound, true))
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

void ToggleControl::OnClick(const Touch& touch) {
    if (!HasSwiped() && UIOverlap::IsPositionInsideRect(*toggle, touch.position))
        SwitchToggle();
}
