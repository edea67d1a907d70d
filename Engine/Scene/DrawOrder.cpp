#include "Engine/Scene/DrawOrder.h"

#include "Engine/Effects/ImageEffect.h"
#include "Engine/Graphics/DrawList.h"
#include "Engine/Scene/Canvas.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Scene/World.h"
#include "Utility/Guard.h"

#include <algorithm>

namespace {
struct Layer {
    SceneObject* object;
    int order;
    bool takesTouches;
};

bool IsLifted(const SceneObject& object) {
    for (auto* component : object.Components())
        if (auto* canvas = component->AsCanvas())
            return canvas->IsEnabled() && canvas->overrideSorting;
    return false;
}

// Returns whether a comes later in the tree than b.
bool IsLater(const SceneObject* a, const SceneObject* b) {
    auto pathOf = [](const SceneObject* object) {
        List<int, 32> path;
        for (; object; object = object->Parent().Find())
            path.push_back(object->SiblingIndex());
        std::reverse(path.begin(), path.end());
        return path;
    };
    auto pathA = pathOf(a), pathB = pathOf(b);
    return std::lexicographical_compare(pathB.begin(), pathB.end(), pathA.begin(), pathA.end());
}

// This function and IsLater() run in every frame, so they avoid allocations.
List<Layer, 16> CollectLayers() {
    List<Layer, 16> layers;
    for (auto* root : World::Get().Roots())
        layers.push_back({root, 0, true});
    for (auto* canvas : Canvas::All())
        if (canvas->overrideSorting) {
            auto raycaster = canvas->Object().Find<Raycaster>();
            layers.push_back({&canvas->Object(), canvas->sortingOrder, raycaster && raycaster->IsEnabled()});
        }
    std::sort(layers.begin(), layers.end(),
              [](auto& a, auto& b) { return a.order != b.order ? a.order < b.order : IsLater(b.object, a.object); });
    return layers;
}

float GroupAlphaOf(const SceneObject& object) {
    float alpha = 1;
    for (auto* component : object.Components())
        if (auto* group = component->AsGroup(); group && group->IsEnabledSelf())
            alpha *= group->alpha;
    return alpha;
}

enum class Part : uint8_t { All, RunsOn };

void DrawBelow(DrawList& list, SceneObject& object, float alpha, bool isTop, Part part) {
    if (!object.IsActive() || (!isTop && IsLifted(object)))
        return;
    alpha *= GroupAlphaOf(object);
    if (alpha <= 0)
        return;
    auto forEachGraphic = [&](auto call) {
        for (auto* component : object.Components())
            if (auto* graphic = component->AsGraphic(); graphic && graphic->IsEnabled() && (part == Part::All || graphic->runsOn))
                Guard("drawing", [&] { call(*graphic); });
    };
    size_t effectsAbove = ImageEffect::Enter(object);
    forEachGraphic([&](Graphic& graphic) { ImageEffect::Draw(list, graphic, alpha); });
    for (int i = 0; i < object.ChildCount(); ++i)
        DrawBelow(list, *object.Child(i), alpha, false, part);
    forEachGraphic([&](Graphic& graphic) { graphic.OnSubtreeDrawn(list); });
    ImageEffect::Leave(effectsAbove);
}

Graphic* FindDescendant(SceneObject& object, Vector2 point, bool isTop, bool takesTouches) {
    if (!object.IsActive() || (!isTop && IsLifted(object)))
        return nullptr;
    Graphic* own = nullptr;
    for (auto* component : object.Components()) {
        if (auto* group = component->AsGroup(); group && group->IsEnabledSelf() && !group->blocksTouches)
            return nullptr;
        if (component->AsCanvas() && !isTop) {
            // A canvas inside another one needs its own Raycaster, even if it is drawn in the order of the tree.
            auto raycaster = object.Find<Raycaster>();
            takesTouches = component->IsEnabled() && raycaster && raycaster->IsEnabled();
        }
        // IsEnabledSelf() also finds graphics that were just created and will be drawn in the next frame. Otherwise a second tap
        // would go through a popup that is just opening.
        if (auto* graphic = component->AsGraphic(); graphic && graphic->IsEnabledSelf()) {
            if (graphic->CutsOff(point))
                return nullptr;
            if (graphic->takesTouches)
                own = graphic;
        }
    }
    for (int i = object.ChildCount(); i-- > 0;)
        if (auto* found = FindDescendant(*object.Child(i), point, false, takesTouches))
            return found;
    return takesTouches && own && own->Contains(point) ? own : nullptr;
}

void DrawLayers(DrawList& list, Part part) {
    for (auto& layer : CollectLayers()) {
        float alpha = 1;
        for (auto above = layer.object->Parent(); above; above = above->Parent())
            alpha *= GroupAlphaOf(*above);
        DrawBelow(list, *layer.object, alpha, true, part);
    }
}
}  // namespace

void DrawOrder::Draw(DrawList& list) { DrawLayers(list, Part::All); }
void DrawOrder::DrawBesideGame(DrawList& list) { DrawLayers(list, Part::RunsOn); }
void DrawOrder::DrawOnly(SceneObject& object, DrawList& list) { DrawBelow(list, object, 1, true, Part::All); }

Ref<Graphic> DrawOrder::FindAt(Vector2 worldPoint) {
    auto layers = CollectLayers();
    for (size_t i = layers.size(); i-- > 0;)
        if (auto* found = FindDescendant(*layers[i].object, worldPoint, true, layers[i].takesTouches))
            return *found;
    return {};
}

bool DrawOrder::IsInteractable(const SceneObject& object) {
    for (auto* above = &object; above; above = above->Parent().Find())
        for (auto* component : above->Components())
            if (auto* group = component->AsGroup(); group && group->IsEnabledSelf() && !group->interactable)
                return false;
    return true;
}

bool DrawOrder::IsInSight(const SceneObject& object) {
    auto place = object.WorldRect();
    auto screen = World::Get().ScreenSize();
    bool isOnScreen = place.max.x > 0 && place.max.y > 0 && place.min.x < screen.x && place.min.y < screen.y;
    // Don't test the size: an object of size 0 may have visible children.
    if (!object.IsActive() || !isOnScreen || object.WorldScale().x == 0)
        return false;
    for (auto* above = &object; above; above = above->Parent().Find())
        if (GroupAlphaOf(*above) <= 0)
            return false;
    return true;
}
