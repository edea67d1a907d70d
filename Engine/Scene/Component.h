#pragma once

#include "Engine/Routines/Routine.h"

class Canvas;
class CanvasGroup;
class Graphic;
class ImageEffect;
class SceneObject;

// Base class of everything that gives a scene object a function, such as a picture,
// a button or a popup. Its callbacks are always called in this order:
//
//     OnCreated → (the caller sets up the component) → OnEnabled → OnStarted → OnUpdate in each frame → OnDisabled → OnDestroyed
//
// OnCreated runs inside the call that creates the component, even if the object is inactive. By then, the fields and references from a
// template are set, and OnCreated has run for the components on the objects below. OnEnabled and OnStarted run after that call has
// returned, before the object is first drawn. Later, OnEnabled and OnDisabled run immediately when the component is enabled or disabled.
class Component : public RoutineOwner {
public:
    virtual ~Component();

    SceneObject& Object() const { return *_object; }

    void SetEnabled(bool enabled);
    bool IsEnabledSelf() const { return _isEnabledSelf; }
    bool IsEnabled() const { return _isEnabled; }  // false while its object is inactive, and before OnEnabled

    // Destroys this component, but not its object.
    void Remove();

    // Drawing calls these functions for every component in every frame, because they are faster than dynamic_cast.
    virtual Graphic* AsGraphic() { return nullptr; }
    virtual CanvasGroup* AsGroup() { return nullptr; }
    virtual Canvas* AsCanvas() { return nullptr; }
    virtual ImageEffect* AsEffect() { return nullptr; }

protected:
    Component() = default;

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    // The default versions unregister themselves on their first call, so a component pays only for the updates that it overrides.
    virtual void OnFixedUpdate() { _overridesUpdate[0] = false; }
    virtual void OnUpdate() { _overridesUpdate[1] = false; }
    virtual void OnLateUpdate() { _overridesUpdate[2] = false; }  // after the tweens
    virtual void OnLayout() { _overridesUpdate[3] = false; }  // after all updates, parents first
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    virtual void OnRectChanged() {}  // after the object's size has changed, at most once a frame
    virtual void OnChildrenChanged() {}

    bool MayStartRoutines() const override;

private:
    friend class SceneObject;
    friend class World;
    friend class TemplateBuilder;

    bool ShouldBeEnabled() const;
    void UpdateState();  // calls OnEnabled or OnDisabled if the state has changed; not before _isSetUp
    void Disable();

    SceneObject* _object = nullptr;
    bool _isEnabledSelf = true;
    bool _isCreated = false;
    bool _isSetUp = false;  // the call that created the component has returned, so OnEnabled may be called
    bool _isEnabled = false;
    bool _hasStarted = false;
    bool _isBeingDestroyed = false;
    bool _overridesUpdate[4] = {true, true, true, true};
    bool _isInUpdateList[3] = {};
};
