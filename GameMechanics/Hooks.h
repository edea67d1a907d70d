#pragma once

#include <cstdint>
#include <type_traits>

// The events of a level that table elements, card effects and level rules can handle.
enum class Hook : uint16_t {
    PrepareForUserAction = 1 << 0,
    OnUserAction = 1 << 1,
    OnUndoAction = 1 << 2,
    AddAutoActions = 1 << 3,
    OnCardForcedRemovedFromTable = 1 << 4,
    OnCardSpawned = 1 << 5,
    OnCardDeSpawned = 1 << 6,
    OnBuyWildcard = 1 << 7,
    CheckWinningCondition = 1 << 8,
    AddLastActions = 1 << 9,
};

// The events that a class handles, so that the engine can skip its objects for all other events. FindHooks() of the base classes fills the
// set when the engine creates an object, by checking which of the event functions the class overrides. So these functions must be public
// and must not be overloaded.
class Hooks {
public:
    template <class Own, class Base>
    void AddIfOverridden(Hook hook, Own, Base) {
        if (!std::is_same_v<Own, Base>)
            _hooks |= static_cast<uint16_t>(hook);
    }
    bool Has(Hook hook) const { return _hooks & static_cast<uint16_t>(hook); }
    void Add(Hooks others) { _hooks |= others._hooks; }

private:
    uint16_t _hooks = 0;
};
