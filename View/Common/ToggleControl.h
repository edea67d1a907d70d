#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Event.h"

// Raises an event when a finger swipes in a direction. A long swipe raises it again and again.
class UISwipeInput : public Component, public TouchHandler {
public:
    float minSwipeDistance = 40;
    Event<Vector2> swipeStart{"swipe begins"}, swipeEnd{"swipe ends"};
    Event<> swipeUp{"swipe up"}, swipeRight{"swipe right"}, swipeDown{"swipe down"}, swipeLeft{"swipe left"};

    void SetPause() { _isPaused = true; }
    void UnsetPause() { _isPaused = false; }

protected:
    bool HasSwiped() const { return _hasSwiped; }  // during the current touch, or the last one

private:
    bool AcceptsDrags() const override { return !_isPaused; }
    void OnPress(const Touch& touch) override { _hasSwiped = false; }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override { swipeEnd.Raise(touch.position); }

    Vector2 _posIn;  // where the swipe began
    bool _isPaused = false;
    bool _hasSwiped = false;
};

// A switch with a knob, for settings. A tap on the knob or a swipe moves it.
class ToggleControl : public UISwipeInput {
public:
    static constexpr float GrayscaleFactor = 0.5f;

    Ref<SceneObject> holder, toggle;  // track and knob
    std::string onSprite, offSprite;  // of the track, if it looks different when on and off
    float heightOffset = 5;           // distance from the knob to the end of a vertical track
    bool vertical = true;             // true: moves up to switch on; false: moves to the right
    float duration = 0.4f;
    Ease easeAnimation = Ease::OutQuart;
    std::string soundName = "settings_switch";
    bool vibrate = true;
    std::vector<Ref<ColourEffect>> grayscaleImages;  // grey while the switch is off
    Event<ToggleControl&, bool> OnToggle{"toggle"};

    bool IsOn() const { return _on; }
    void SetIsOn(bool isOn);
    void ShowSaved(bool isOn);  // like SetIsOn(), but at once, without a sound, a vibration or an event
    void SwitchToggle();
    void OnSwipeUp() { SetIsOn(true); }
    void OnSwipeDown() { SetIsOn(false); }
    void UpdateGrayscaleInstant();

private:
    void OnCreated() override;
    void OnClick(const Touch& touch) override;
    Vector3 KnobPosition() const;
    void UpdateTrack();

    bool _on = false;
};
