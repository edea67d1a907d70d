#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class AirplaneCardEffectView;
enum class AirplaneColor : int32_t;

// A lamp on a runway. It blinks while a plane is on its way there.
class RunwaySignalLightRenderer final : public Component {
public:
    Ref<AtlasImage> lightImage, imgSignal;
    AirplaneColor Color{};

    void SetLight(AirplaneColor color);
    void SetSignaling(bool isSignaling);
};

// A runway across its card, with a lamp for each colour that can still land, and the plane that rests on it. Only dashes are
// left when no more planes will come.
class RunwayCardEffectView final : public BaseCardEffectView {
public:
    Ref<SceneObject> cardPreview, lightsHolder, planeHolder;
    Ref<CanvasGroup> runway;
    TemplateRef lightRenderer;
    // Ways of planes, in the card's units: off the runway, and onto it from the left and from the right.
    std::vector<Vector2> exitPoints, entryPoints, secondEntryPoints;

    static Ref<RunwayCardEffectView> Find(const ::CardViewRenderer& card);

    void UpdateView() override;
    void Park(AirplaneCardEffectView& airplane);
    void SetSignaling(bool isSignaling);

    // In the world.
    std::vector<Vector3> PathTo(const RunwayCardEffectView& target) const;
    std::vector<Vector3> Landing() const { return Points(entryPoints, true); }

private:
    void OnAttached() override;
    std::vector<Vector3> Points(const std::vector<Vector2>& points, bool withRunway) const;

    std::vector<Ref<RunwaySignalLightRenderer>> _lights;
    std::optional<bool> _isShown;
};
