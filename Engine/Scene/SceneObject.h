#pragma once

#include "Engine/Scene/Quaternion.h"
#include "Utility/List.h"
#include "Utility/Trackable.h"

#include <string>
#include <string_view>
#include <vector>

class Component;
class World;

// What stays the same when an object gets another parent.
enum class Keep : uint8_t { WorldPose, LocalPose };

// A node of the scene tree. It has a place, children in drawing order, and components that
// give it a function. The scene owns it, and all other code refers to it by a Ref.
//
// World coordinates are the same for all objects: the screen is 1080 units wide, its height depends on the device, 0, 0 is the lower left
// corner, and y points up. Anchors place an object's rectangle relative to the rectangle of its parent.
class SceneObject final : public Trackable {
public:
    // Without a parent, the object is added to the current scene.
    static Ref<SceneObject> Create(std::string_view name, Ref<SceneObject> parent = {});
    static Ref<SceneObject> FromTemplate(std::string_view path, Ref<SceneObject> parent = {});

    // Destroys the object and everything below it. The memory is only freed at the end of
    // the frame, so a function may destroy the object on which it is running.
    void Destroy();
    void DestroyChildren();

    const std::string& Name() const { return _name; }
    void SetName(std::string_view name) { _name = name; }

    // ---- Tree

    Ref<SceneObject> Parent() const { return _parent; }
    Ref<SceneObject> Root();
    void SetParent(Ref<SceneObject> parent, Keep keep = Keep::WorldPose);
    std::vector<Ref<SceneObject>> Children() const;  // a copy, so that children may be added or removed in a loop over it
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Ref<SceneObject> Child(int index) const;
    Ref<SceneObject> FindDescendant(std::string_view name) const;  // the nearest one with this name
    bool IsDescendantOf(const SceneObject& other) const;

    // The index among the parent's children. Later children are drawn over earlier ones, and are touched first.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // too high: moves the object to the end; below 0: no change
    void MoveToFront() { SetSiblingIndex(INT32_MAX); }
    void MoveToBack() { SetSiblingIndex(0); }

    // ---- Activating and deactivating

    void SetActive(bool active);
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }  // this object and all above it are active
    bool IsBeingDestroyed() const { return _isBeingDestroyed; }

    // ---- Components

    template <class T>
    Ref<T> Add();
    template <class T>
    Ref<T> Get() const;  // throws when there is none
    template <class T>
    Ref<T> Find() const;
    template <class T>
    Ref<T> GetOrAdd();
    template <class T>
    Ref<T> FindInAncestors() const;  // searches this object first, then those above it
    // Returns the components on this object and below it, in the order of
    // the tree. Skips inactive objects unless withInactive is set.
    template <class T>
    std::vector<Ref<T>> FindAllInSubtree(bool withInactive = false) const;
    const List<Component*>& Components() const { return _components; }

    // ---- Position, rotation and scale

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
    // An additional scale that the layout sets (see ShrinkToFit). It is separate,
    // so that animations of the local scale don't conflict with it.
    float FittingScale() const { return _fittingScale; }
    void SetFittingScale(float scale);

    Vector3 ToWorld(Vector3 local) const;
    Vector3 ToLocal(Vector3 world) const;  // 0 on an axis whose scale is 0

    // ---- Rectangle

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);  // keeps the anchored position
    Vector2 Pivot() const { return _pivot; }
    void SetPivot(Vector2 pivot);
    Vector2 AnchoredPosition() const { return _anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return _sizeDelta; }  // the size without the part that the anchors span
    void SetSizeDelta(Vector2 size);
    void SetSize(Vector2 size);
    Vector2 Size() const;
    ::Rect Rect() const;       // in local coordinates; 0, 0 is the pivot
    ::Rect WorldRect() const;  // the smallest upright rectangle around it, in world coordinates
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
    Vector2 AnchorPoint() const;  // the origin of the anchored position, relative to the parent's pivot
    void AddComponent(Component* component);
    void RefreshActive(List<Component*, 32>& changed);
    void UpdateState();
    void CollectSubtree(std::vector<SceneObject*>& all);
    void Detach();
    void NotifyChildrenChanged();
    [[noreturn]] void ThrowMissing(const char* type) const;
    void ThrowIfDestroyed() const;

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
    bool _isBeingDestroyed = false;
    bool _isRootOfWorld = false;  // the object above all scenes
};

#include "Engine/Scene/SceneObject.inl"
