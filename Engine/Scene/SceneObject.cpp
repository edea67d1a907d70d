#include "Engine/Scene/SceneObject.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/Template.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>

// ---- Creating and destroying

Ref<SceneObject> SceneObject::Create(std::string_view name, Ref<SceneObject> parent) {
    auto& parentObject = parent ? *parent : World::Get().SceneRoot();
    parentObject.ThrowIfDestroyed();

    auto* object = new SceneObject;
    object->_name = name;
    object->_parent = &parentObject;
    parentObject._children.push_back(object);
    object->_isActive = parentObject._isActive;
    parentObject.NotifyChildrenChanged();
    return *object;
}

Ref<SceneObject> SceneObject::FromTemplate(std::string_view path, Ref<SceneObject> parent) {
    return Template::Load(path).Build(parent ? *parent : World::Get().SceneRoot());
}

SceneObject::~SceneObject() = default;

void SceneObject::CollectSubtree(std::vector<SceneObject*>& all) {
    if (_isBeingDestroyed)
        return;
    all.push_back(this);
    for (auto* child : _children)
        child->CollectSubtree(all);
}

// Destroys this object and all objects below it. Marks them all before the first callback runs. From then on, a callback that tries to add
// a component or a child to them gets an exception, and can't destroy, activate or move them.
void SceneObject::Destroy() {
    if (_isBeingDestroyed)
        return;

    std::vector<SceneObject*> all;
    CollectSubtree(all);
    for (auto* object : all) {
        object->_isBeingDestroyed = true;
        object->_isActive = false;
    }

    for (auto* object : all)
        for (size_t i = 0; i < object->_components.size(); ++i)
            object->_components[i]->Disable();
    for (auto* object : all) {
        for (size_t i = 0; i < object->_components.size(); ++i) {
            auto* component = object->_components[i];
            component->_isBeingDestroyed = true;
            if (component->_isCreated)
                Guard("end of a component", [&] { component->OnDestroyed(); });
        }
    }

    auto* parent = _parent;
    Detach();
    auto& world = World::Get();  // deletes the objects at the end of the frame
    for (auto* object : all) {
        for (auto* component : object->_components) {
            component->StopRoutines();
            component->EndLife();
            world._deadComponents.push_back(component);
        }
        object->EndLife();
        world._deadObjects.push_back(object);
    }
    if (parent)
        parent->NotifyChildrenChanged();
}

void SceneObject::DestroyChildren() {
    for (auto child : Children())
        if (child)
            child->Destroy();
}

void SceneObject::Detach() {
    if (_parent)
        std::erase(_parent->_children, this);
    _parent = nullptr;
}

void SceneObject::ThrowIfDestroyed() const {
    if (_isBeingDestroyed)
        throw EmptyRefError(Compose("\"", _name, "\" is being destroyed: nothing can be added to it"));
}

void SceneObject::ThrowMissing(const char* type) const { throw std::runtime_error(Compose("\"", _name, "\" has no ", type)); }

// ---- Tree

Ref<SceneObject> SceneObject::Root() {
    auto* object = this;
    while (object->_parent && !object->_parent->_isRootOfWorld)
        object = object->_parent;
    return *object;
}

bool SceneObject::IsDescendantOf(const SceneObject& other) const {
    for (auto* object = _parent; object; object = object->_parent)
        if (object == &other)
            return true;
    return false;
}

// Moves the object below another parent. By default it stays where it is on the screen, with the same size and rotation.
void SceneObject::SetParent(Ref<SceneObject> parent, Keep keep) {
    auto& newParent = parent ? *parent : World::Get().SceneRoot();
    if (_isBeingDestroyed || &newParent == _parent)
        return;
    newParent.ThrowIfDestroyed();
    if (&newParent == this || newParent.IsDescendantOf(*this))
        throw std::logic_error(Compose("\"", _name, "\" can't hang below itself"));

    auto pose = WorldPose();
    Vector3 oldParentScale = _parent ? _parent->WorldPose().scale : Vector3{1, 1, 1};
    auto oldParent = Ref<SceneObject>(_parent);
    Vector2 size = Size();
    Detach();
    _parent = &newParent;
    newParent._children.push_back(this);

    if (keep == Keep::WorldPose) {
        // If the old parent's scale is 0 on an axis, the object's own scale can't be computed from its world scale. Keep the local
        // scale on this axis. The local scale has two factors: _scale, and _fittingScale, which the layout sets.
        auto& newParentScale = newParent.WorldPose().scale;
        if (oldParentScale.x == 0)
            pose.scale.x = _scale.x * _fittingScale * newParentScale.x;
        if (oldParentScale.y == 0)
            pose.scale.y = _scale.y * _fittingScale * newParentScale.y;
        if (oldParentScale.z == 0)
            pose.scale.z = _scale.z * _fittingScale * newParentScale.z;
        bool dependsOnParentSize = _anchorMin != _anchorMax;
        if (dependsOnParentSize)
            SetSize(size);
        SetWorldPose(pose);
    }

    MarkMoved();
    UpdateState();
    if (oldParent)
        oldParent->NotifyChildrenChanged();
    if (!newParent._isBeingDestroyed)  // a callback in UpdateState() may have destroyed it
        newParent.NotifyChildrenChanged();
}

std::vector<Ref<SceneObject>> SceneObject::Children() const { return {_children.begin(), _children.end()}; }

Ref<SceneObject> SceneObject::Child(int index) const {
    return index >= 0 && index < ChildCount() ? Ref<SceneObject>(_children[index]) : Ref<SceneObject>();
}

// Searches level by level, so that the nearest object is found if several have this name.
Ref<SceneObject> SceneObject::FindDescendant(std::string_view name) const {
    std::vector<const SceneObject*> parents{this};
    while (!parents.empty()) {
        std::vector<const SceneObject*> children;
        for (auto* parent : parents) {
            for (auto* child : parent->_children) {
                if (child->_name == name)
                    return *child;
                children.push_back(child);
            }
        }
        parents = std::move(children);
    }
    return {};
}

int SceneObject::SiblingIndex() const {
    if (!_parent)
        return 0;
    auto& siblings = _parent->_children;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!_parent || index < 0)
        return;

    auto& siblings = _parent->_children;
    int from = SiblingIndex();
    int to = std::min(index, static_cast<int>(siblings.size()) - 1);
    if (from == to)
        return;

    auto first = siblings.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    _parent->NotifyChildrenChanged();
}

void SceneObject::NotifyChildrenChanged() {
    for (size_t i = 0; i < _components.size(); ++i)
        Guard("change of children", [&] { _components[i]->OnChildrenChanged(); });
}

// ---- Activating and deactivating

void SceneObject::SetActive(bool active) {
    if (_isBeingDestroyed || active == _isActiveSelf)
        return;
    _isActiveSelf = active;
    UpdateState();
}

// Updates the active state of all objects below before the first callback runs. Each component
// then checks its state again, because an earlier callback may have changed it.
void SceneObject::UpdateState() {
    List<Component*, 32> changed;
    RefreshActive(changed);
    for (auto* component : changed)
        component->UpdateState();
}

// Updates _isActive of this object and all below it, and collects the components of the objects for which it has changed.
void SceneObject::RefreshActive(List<Component*, 32>& changed) {
    bool active = _isActiveSelf && !_isBeingDestroyed && (!_parent || _parent->_isActive);
    if (active == _isActive)
        return;
    _isActive = active;
    for (auto* component : _components)
        changed.push_back(component);
    for (auto* child : _children)
        child->RefreshActive(changed);
}

// ---- Components

// Adds a new component, which now belongs to this object. Deletes it and throws if the object already has one of this type.
void SceneObject::AddComponent(Component* component) {
    try {
        ThrowIfDestroyed();
        for (auto* other : _components)
            if (typeid(*other) == typeid(*component))
                throw std::logic_error(Compose("\"", _name, "\" has a ", typeid(*component).name(), " already"));
    } catch (...) {
        delete component;
        throw;
    }

    component->_object = this;
    _components.push_back(component);
    World::Get()._newComponents.push_back(component);
    component->_isCreated = true;
    try {
        component->OnCreated();
    } catch (...) {
        component->Remove();
        throw;
    }
}

// ---- Position, rotation and scale

namespace {
float SignOf(float value) { return value < 0 ? -1.0f : 1.0f; }

// Converts a rotation between local and world coordinates of a parent with this scale: if the scale is negative on an axis, the parent
// mirrors its children, and they turn the other way.
Quaternion Mirrored(Quaternion rotation, Vector3 scale) {
    float x = SignOf(scale.x), y = SignOf(scale.y), z = SignOf(scale.z);
    float product = x * y * z;
    return {rotation.x * x * product, rotation.y * y * product, rotation.z * z * product, rotation.w};
}

float DivideOrZero(float value, float by) { return by == 0 ? 0 : value / by; }
}  // namespace

Vector2 SceneObject::AnchorPoint() const {
    if (!_parent)
        return {};
    auto rect = _parent->Rect();
    return rect.min + (_anchorMin + (_anchorMax - _anchorMin) * _pivot) * rect.Size();
}

// Returns position, rotation and scale in the world. Only calculates them again after the object or one above it has moved.
const SceneObject::Pose& SceneObject::WorldPose() const {
    if (!_isPoseStale)
        return _worldPose;

    Vector3 localPosition = LocalPosition();
    if (_parent) {
        auto& parentPose = _parent->WorldPose();
        _worldPose.position = parentPose.position + parentPose.rotation * (parentPose.scale * localPosition);
        // If the parent's scale is negative on an axis, it mirrors its children, so they turn the other way.
        _worldPose.rotation = parentPose.rotation * Mirrored(_rotation, parentPose.scale);
        _worldPose.scale = parentPose.scale * _scale * _fittingScale;  // the layout sets _fittingScale
    } else {
        _worldPose = {localPosition, _rotation, _scale * _fittingScale};
    }
    _isPoseStale = false;
    return _worldPose;
}

// Calculates the local values that lead to this position, rotation and scale in the world. Keeps the local scale on each axis on which the
// parent's scale is 0.
void SceneObject::SetWorldPose(const Pose& pose) {
    static const Pose defaultPose;
    auto& parentPose = _parent ? _parent->WorldPose() : defaultPose;
    // If the parent's scale is negative on an axis, it mirrors its children, so they turn the other way.
    _rotation = Mirrored(parentPose.rotation.Inverse() * pose.rotation, parentPose.scale);

    Vector3 scaleWithoutOwn = parentPose.scale * _fittingScale;  // the layout sets _fittingScale, so only _scale can change here
    if (scaleWithoutOwn.x != 0)
        _scale.x = pose.scale.x / scaleWithoutOwn.x;
    if (scaleWithoutOwn.y != 0)
        _scale.y = pose.scale.y / scaleWithoutOwn.y;
    if (scaleWithoutOwn.z != 0)
        _scale.z = pose.scale.z / scaleWithoutOwn.z;
    SetPosition(pose.position);
}

// Marks the cached world poses of this object and all below as outdated. If its own pose is outdated already, all poses below are, too.
void SceneObject::MarkMoved() const {
    if (_isPoseStale)
        return;
    _isPoseStale = true;
    for (auto* child : _children)
        child->MarkMoved();
}

Vector3 SceneObject::Position() const { return WorldPose().position; }
void SceneObject::SetPosition(Vector3 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }
Vector3 SceneObject::LocalPosition() const { return {AnchorPoint() + _anchoredPosition, _depth}; }

void SceneObject::SetLocalPosition(Vector3 position) {
    _depth = position.z;
    SetAnchoredPosition(position.Flat() - AnchorPoint());
    MarkMoved();
}

Quaternion SceneObject::Rotation() const { return WorldPose().rotation; }

void SceneObject::SetRotation(Quaternion rotation) {
    if (_parent) {
        auto& parentPose = _parent->WorldPose();
        rotation = Mirrored(parentPose.rotation.Inverse() * rotation, parentPose.scale);
    }
    SetLocalRotation(rotation);
}

void SceneObject::SetLocalRotation(Quaternion rotation) {
    _rotation = rotation;
    MarkMoved();
}

Vector3 SceneObject::WorldScale() const { return WorldPose().scale; }

void SceneObject::SetLocalScale(Vector3 scale) {
    _scale = scale;
    MarkMoved();
}

void SceneObject::SetFittingScale(float scale) {
    if (scale == _fittingScale)
        return;
    _fittingScale = scale;
    MarkMoved();
}

Vector3 SceneObject::ToWorld(Vector3 local) const {
    auto& pose = WorldPose();
    return pose.position + pose.rotation * (pose.scale * local);
}

Vector3 SceneObject::ToLocal(Vector3 world) const {
    auto& pose = WorldPose();
    Vector3 unrotated = pose.rotation.Inverse() * (world - pose.position);
    return {DivideOrZero(unrotated.x, pose.scale.x), DivideOrZero(unrotated.y, pose.scale.y), DivideOrZero(unrotated.z, pose.scale.z)};
}

// ---- Rectangle

void SceneObject::SetAnchors(Vector2 min, Vector2 max) {
    if (min == _anchorMin && max == _anchorMax)
        return;
    _anchorMin = min;
    _anchorMax = max;
    MarkMoved();
}

void SceneObject::SetPivot(Vector2 pivot) {
    _pivot = pivot;
    MarkMoved();
}

void SceneObject::SetAnchoredPosition(Vector2 position) {
    if (position == _anchoredPosition)
        return;
    _anchoredPosition = position;
    MarkMoved();
}

void SceneObject::SetSizeDelta(Vector2 size) {
    if (size == _sizeDelta)
        return;
    _sizeDelta = size;
    MarkMoved();
}

void SceneObject::SetSize(Vector2 size) { SetSizeDelta(size - (Size() - _sizeDelta)); }

Vector2 SceneObject::Size() const {
    if (_anchorMin == _anchorMax || !_parent)
        return _sizeDelta;
    return _sizeDelta + (_anchorMax - _anchorMin) * _parent->Size();
}

Rect SceneObject::Rect() const {
    Vector2 size = Size();
    Vector2 min = -(size * _pivot);
    return {min, min + size};
}

SceneObject::Corners SceneObject::WorldCorners() const {
    auto rect = Rect();
    auto& pose = WorldPose();
    Vector2 origin = pose.position.Flat();
    Vector2 right = (pose.rotation * Vector3(pose.scale.x, 0, 0)).Flat();
    Vector2 up = (pose.rotation * Vector3(0, pose.scale.y, 0)).Flat();
    return {origin + right * rect.min.x + up * rect.min.y, origin + right * rect.min.x + up * rect.max.y,
            origin + right * rect.max.x + up * rect.max.y, origin + right * rect.max.x + up * rect.min.y};
}

Rect SceneObject::WorldRect() const {
    auto c = WorldCorners();
    return {{std::min({c.lowerLeft.x, c.upperLeft.x, c.upperRight.x, c.lowerRight.x}),
             std::min({c.lowerLeft.y, c.upperLeft.y, c.upperRight.y, c.lowerRight.y})},
            {std::max({c.lowerLeft.x, c.upperLeft.x, c.upperRight.x, c.lowerRight.x}),
             std::max({c.lowerLeft.y, c.upperLeft.y, c.upperRight.y, c.lowerRight.y})}};
}

// Tests the rectangle as it appears on the screen: a card that is turned halfway is also narrower for touches.
bool SceneObject::Contains(Vector2 point) const {
    auto corners = WorldCorners();
    Vector2 right = corners.lowerRight - corners.lowerLeft;
    Vector2 up = corners.upperLeft - corners.lowerLeft;
    float area = right.x * up.y - right.y * up.x;
    if (std::abs(area) < 1e-3f)
        return false;

    // Converts the point to coordinates that are from 0 to 1 inside the rectangle.
    Vector2 fromCorner = point - corners.lowerLeft;
    float x = (fromCorner.x * up.y - fromCorner.y * up.x) / area;
    float y = (right.x * fromCorner.y - right.y * fromCorner.x) / area;
    return x >= 0 && x < 1 && y >= 0 && y < 1;
}
