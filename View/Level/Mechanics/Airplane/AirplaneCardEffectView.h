#pragma once

#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class RunwayCardEffectView;
enum class AirplaneColor : int32_t;

// View of an airplane. It stands on the runway of its card, or flies there in a layer above all cards.
class AirplaneCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> planeImage;
    Ref<LoopAudioSource> planeAudioSource;

    static std::string SpriteName(std::string_view what, AirplaneColor color);  // returns for example "runway_light_red"

    void UpdateView() override {}  // only the plane's position changes, see FlyTo()

    // Lets the plane fly from its current position along a path of world positions. The plane lands on the target card, or disappears at
    // the end of the path if `targetCard` is empty.
    void FlyTo(Ref<::CardViewRenderer> targetCard, std::vector<Vector3> path, float delay, float duration);

private:
    void OnAttached() override;
    Routine Fly(Ref<::CardViewRenderer> targetCard, std::vector<Vector3> path, float delay, float duration);
    void StartFlying();
    void StopFlying();
    void RotateAlongPath();

    std::vector<std::string> _airplaneSpriteNames;  // frames of the turning propeller
    Ref<RunwayCardEffectView> _targetRunway;
    Vector3 _lastPosition;
};
