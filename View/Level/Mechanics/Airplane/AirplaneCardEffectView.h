#pragma once

#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class RunwayCardEffectView;
enum class AirplaneColor : int32_t;

// A plane. It rests on the runway of its card, or is on its way there, above all cards.
class AirplaneCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> planeImage;
    Ref<LoopAudioSource> planeAudioSource;

    static std::string NameOfPicture(std::string_view what, AirplaneColor color);  // "runway_light_red"

    void UpdateView() override {}  // nothing but its place ever changes

    // From wherever it is, along these points of the world. It lands on the card, or disappears if there is none.
    void FlyTo(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration);

private:
    void OnAttached() override;
    Routine Fly(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration);
    void StartFlying();
    void StopFlying();
    void TurnAlong();

    std::vector<std::string> _airplaneSpriteNames;  // its propeller turns
    Ref<RunwayCardEffectView> _awaitedBy;
    Vector3 _lastPosition;
};
