#pragma once

#include "Engine/Scene/Quaternion.h"
#include "Utility/List.h"
#include "Utility/Living.h"

#include <string>
#include <string_view>
#include <vector>

class Component;
class World;

// What stays when an object changes its parent.
enum class Keep : uint8_t { WorldPose, LocalPose };

// A thing in the scene: a place, children in drawing order, and components that make it something. Owned by its scene;
// others hold it by Ref.
//
// All objects share one space: the screen is 1080 wide and as high as the device makes it, y points up, and the lower
// left corner is 0, 0. An object's rectangle hangs on its parent's by anchors, like a picture on a wall.
class SceneObject final : public Living {
public:
    // Without a parent it is a root of the running scene.
    static Ref<SceneObject> Create(std::string_view name, Ref<SceneObject> parent = {});
    static Ref<SceneObject> FromTemplate(std::string_view path, Ref<SceneObject> parent = {});

    // Does everything but free the memory, so a function may destroy the object it runs in and still return.
    void Destroy();
    void DestroyChildren();

    const std::string& Name() const { return _name; }
    void SetName(std::string_view name) { _name = name; }

    // ---- tree

    Ref<SceneObject> Parent() const { return _parent; }
    Ref<SceneObject> Root();
    void SetParent(Ref<SceneObject> parent, Keep keep = Keep::WorldPose);
    std::vector<Ref<SceneObject>> Children() const;  // a copy: children may come and go while it is walked
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Ref<SceneObject> Child(int index) const;
    Ref<SceneObject> FindBelow(std::string_view name) const;  // the nearest of that name
    bool IsBelow(const SceneObject& other) const;

    // The place among the children of the parent: who comes later is drawn over the others and touched first.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the end: the last one; below 0: no change
    void MoveToFront() { SetSiblingIndex(INT32_MAX); }
    void MoveToBack() { SetSiblingIndex(0); }

    // ---- on and off

    void SetActive(bool active);
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }  // with all above it
    bool IsEnding() const { return _isEnding; }

    // ---- components

    template <class T>
    Ref<T> Add();
    template <class T>
    Ref<T> Get() const;  // throws when there is none
    template <class T>
    Ref<T> Find() const;
    template <class T>
    Ref<T> GetOrAdd();
    template <class T>
    Ref<T> FindAbove() const;  // on this object or the nearest above it
    // Children first to last, each with what is below it; only active ones unless asked for all.
    template <class T>
    std::vector<Ref<T>> FindAllBelow(bool withInactive = false) const;
    const List<Component*>& Components() const { return _components; }

    // ---- pose

    Vector3 Position() const;  // in the world
    void SetPosition(Vector3 position);
    Vector3 LocalPosition() const;  // from the parent's pivot
    void SetLocalPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Quaternion LocalRotation() const { return _rotation; }
    void SetLocalRotation(Quaternion rotation);
    void SetLocalDegrees(Vector3 degrees) { SetLocalRotation(Quaternion::Of(degrees)); }
    Vector3 WorldScale() const;
    Vector3 LocalScale() const { return _scale; }
    void SetLocalScale(Vector3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vector3::All(scale)); }
    // What the layout leaves of its size, beside the own scale: so that can be animated in peace.
    float FittingScale() const { return _fittingScale; }
    void SetFittingScale(float scale);

    Vector3 ToWorld(Vector3 local) const;
    Vector3 ToLocal(Vector3 world) const;  // along an axis scaled to nothing: 0

    // ---- rectangle

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);  // keeps the anchored position
    Vector2 Pivot() const { return _pivot; }
    void SetPivot(Vector2 pivot);
    Vector2 AnchoredPosition() const { return _anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return _sizeDelta; }  // beyond what the anchors span
    void SetSizeDelta(Vector2 size);
    void SetSize(Vector2 size);
    Vector2 Size() const;
    ::Rect Rect() const;       // around the pivot
    ::Rect WorldRect() const;  // the smallest upright one around it
    struct Corners {
        Vector2 lowerLeft, upperLeft, upperRight, lowerRight;
    };
    Corners WorldCorners() const;
    bool Contains(Vector2 worldPoint) const;

private:
    friend class World;
    friend class Component;
    friend class TemplateBuilder;

    struct Pose {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
    };

    SceneObject() = default;
    ~SceneObject();

    const Pose& WorldPose() const;
    void SetWorldPose(const Pose& pose);
    void MarkMoved() const;
    Vector2 AnchorPoint() const;  // where the anchored position counts from, seen from the parent's pivot
    void AddComponent(Component* component);
    void RefreshActive(List<Component*, 32>& changed);
    void Switch();
    void CollectBelow(std::vector<SceneObject*>& all);
    void Detach();
    void TellChildrenChanged();
    [[noreturn]] void ThrowMissing(const char* type) const;
    void ThrowIfEnding() const;

    std::string _name;
    SceneObject* _parent = nullptr;
    std::vector<SceneObject*> _children;
    List<Component*> _components;

    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vector2 _anchoredPosition, _sizeDelta{100, 100};
    float _depth = 0;
    Quaternion _rotation;
    Vector3 _scale{1, 1, 1};
    float _fittingScale = 1;
    mutable Pose _worldPose;
    mutable bool _isPoseStale = true;

    Vector2 _laidOutSize{-1, -1};
    bool _isActiveSelf = true;
    bool _isActive = false;
    bool _isEnding = false;
    bool _isRootOfWorld = false;  // the hidden object above all scenes
};

#include "Engine/Scene/SceneObject.inl"
