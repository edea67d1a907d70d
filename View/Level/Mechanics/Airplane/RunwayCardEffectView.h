#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class AirplaneCardEffectView;
enum class AirplaneColor : int32_t;

// A light on a runway. It blinks while a plane is flying to this runway.
class RunwaySignalLightRenderer final : public Component {
public:
    Ref<AtlasImage> lightImage, imgSignal;
    AirplaneColor Color{};

    void SetLight(AirplaneColor color);
    void SetSignaling(bool isSignaling);
};

// View of a runway across its card, with the plane that stands on it, and a light for each colour of plane that can still land. While
// other cards cover the runway, only a dashed line shows where it is.
class RunwayCardEffectView final : public BaseCardEffectView {
public:
    Ref<SceneObject> cardPreview, lightsHolder, planeHolder;
    Ref<CanvasGroup> runway;
    TemplateRef lightRenderer;
    // Paths of the planes, in the units of the card: away from the runway, and towards it from the left and from the right.
    std::vector<Vector2> exitPoints, entryPoints, secondEntryPoints;

    static Ref<RunwayCardEffectView> Find(const ::CardViewRenderer& card);

    void UpdateView() override;
    void Park(AirplaneCardEffectView& airplane);
    void SetSignaling(bool isSignaling);

    // Both functions return world positions.
    std::vector<Vector3> PathTo(const RunwayCardEffectView& target) const;
    std::vector<Vector3> Landing() const { return Points(entryPoints, true); }

private:
    void OnAttached() override;
    std::vector<Vector3> Points(const std::vector<Vector2>& points, bool withRunway) const;

    std::vector<Ref<RunwaySignalLightRenderer>> _lights;
    std::optional<bool> _isShown;
};
