#include "Engine/Scene/Component.h"

#include "Engine/Scene/World.h"
#include "Utility/Guard.h"

Component::~Component() = default;

bool Component::MayStartRoutines() const { return _object && _object->IsActive() && _isEnabledSelf && !_isBeingDestroyed; }

bool Component::ShouldBeEnabled() const { return _isEnabledSelf && !_isBeingDestroyed && _object->IsActive(); }

void Component::SetEnabled(bool enabled) {
    if (enabled == _isEnabledSelf)
        return;
    _isEnabledSelf = enabled;
    UpdateState();
}

// Enables or disables the component if its own switch or its object has changed.
void Component::UpdateState() {
    if (!ShouldBeEnabled()) {
        Disable();
        return;
    }
    if (!_isSetUp || _isEnabled)
        return;

    _isEnabled = true;
    auto& world = World::Get();
    for (int kind = 0; kind < 3; ++kind) {  // OnFixedUpdate, OnUpdate, OnLateUpdate
        if (!_overridesUpdate[kind] || _isInUpdateList[kind])
            continue;
        _isInUpdateList[kind] = true;
        world._updated[kind].push_back(this);
    }
    if (!_hasStarted)
        world._unstarted.push_back(this);
    Guard("switching on", [&] { OnEnabled(); });
}

void Component::Disable() {
    StopRoutines();
    if (!_isEnabled)
        return;
    _isEnabled = false;
    Guard("switching off", [&] { OnDisabled(); });
}

// Destroys this component. Its memory is only freed at the end of the frame, because its own functions may be running.
void Component::Remove() {
    if (_isBeingDestroyed || _object->IsBeingDestroyed())
        return;

    _isBeingDestroyed = true;
    _object->_components.Remove(this);  // first, because a callback below may destroy the object
    Disable();
    Guard("end of a component", [&] { OnDestroyed(); });
    StopRoutines();  // again, because OnDestroyed() may have started some
    EndLife();  // makes all Refs to this component empty
    World::Get()._deadComponents.push_back(this);
}
