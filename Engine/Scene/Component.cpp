#include "Engine/Scene/Component.h"

#include "Engine/Scene/World.h"
#include "Utility/Guard.h"

Component::~Component() = default;

bool Component::MayStartRoutines() const { return _object && _object->IsActive() && _isEnabledSelf && !_isEnding; }

bool Component::ShouldBeOn() const { return _isEnabledSelf && !_isEnding && _object->IsActive(); }

void Component::SetEnabled(bool enabled) {
    if (enabled == _isEnabledSelf)
        return;
    _isEnabledSelf = enabled;
    Switch();
}

void Component::Switch() {
    if (!ShouldBeOn()) {
        TurnOff();
        return;
    }
    if (!_isIntroduced || _isOn)
        return;

    _isOn = true;
    auto& world = World::Get();
    for (int kind = 0; kind < 3; ++kind) {
        if (!_wants[kind] || _isListed[kind])
            continue;
        _isListed[kind] = true;
        world._updated[kind].push_back(this);
    }
    if (!_hasStarted)
        world._unstarted.push_back(this);
    Guard("switching on", [&] { OnEnabled(); });
}

void Component::TurnOff() {
    StopRoutines();
    if (!_isOn)
        return;
    _isOn = false;
    Guard("switching off", [&] { OnDisabled(); });
}

void Component::Remove() {
    if (_isEnding || _object->IsEnding())
        return;

    _isEnding = true;
    _object->_components.Remove(this);  // first, because a callback below may destroy the object
    TurnOff();
    Guard("end of a component", [&] { OnDestroyed(); });
    StopRoutines();
    EndLife();
    World::Get()._deadComponents.push_back(this);
}
