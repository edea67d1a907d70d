#pragma once

#include "Engine/Routines/Routine.h"

class Canvas;
class CanvasGroup;
class Graphic;
class ImageEffect;
class SceneObject;

// What makes a scene object something: a picture, a button, a popup. Its life, always in this order:
//
//     created → its maker sets it up → enabled → started → updated each frame → disabled → destroyed
//
// *Created* runs inside the call that makes it, also below an object that is switched off: a template's fields and
// references are set by then, and the parts below have been created before. *Enabled* and *started* come when the maker
// has returned, before the object is first drawn. Later switching calls *enabled* and *disabled* at once.
class Component : public RoutineOwner {
public:
    virtual ~Component();

    SceneObject& Object() const { return *_object; }

    void SetEnabled(bool enabled);
    bool IsEnabledSelf() const { return _isEnabledSelf; }
    bool IsEnabled() const { return _isOn; }  // switched on itself, below active objects only, and introduced

    // Takes this component off its object; the object stays.
    void Remove();

    // What drawing asks of every component in every frame, without a cast.
    virtual Graphic* AsGraphic() { return nullptr; }
    virtual CanvasGroup* AsGroup() { return nullptr; }
    virtual Canvas* AsCanvas() { return nullptr; }
    virtual ImageEffect* AsEffect() { return nullptr; }

protected:
    Component() = default;

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    // What isn't overridden costs nothing: it takes itself off the list at its first call.
    virtual void OnFixedUpdate() { _wants[0] = false; }
    virtual void OnUpdate() { _wants[1] = false; }
    virtual void OnLateUpdate() { _wants[2] = false; }  // after the tweens
    virtual void OnLayout() { _wants[3] = false; }  // after all updates, parents first
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    virtual void OnRectChanged() {}  // the object's own size, once a frame
    virtual void OnChildrenChanged() {}

    bool MayStartRoutines() const override;

private:
    friend class SceneObject;
    friend class World;
    friend class TemplateBuilder;

    bool ShouldBeOn() const;
    void Switch();  // to what it should be, if it has been introduced
    void TurnOff();

    SceneObject* _object = nullptr;
    bool _isEnabledSelf = true;
    bool _isCreated = false;
    bool _isIntroduced = false;  // its maker has returned
    bool _isOn = false;
    bool _hasStarted = false;
    bool _isEnding = false;
    bool _wants[4] = {true, true, true, true};
    bool _isListed[3] = {};
};
