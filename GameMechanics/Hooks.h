#pragma once

#include <cstdint>
#include <type_traits>

// The moments at which elements, effects and rules are told of what happens in a level.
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

// At which of them somebody has something to say: all others are passed over. The engine finds it out when it makes him,
// by looking which functions his class has written anew. So these must be public and can't be overloaded.
class Hooks {
public:
    template <class Own, class Base>
    void Find(Hook hook, Own, Base) {
        if (!std::is_same_v<Own, Base>)
            _hooks |= static_cast<uint16_t>(hook);
    }
    bool Has(Hook hook) const { return _hooks & static_cast<uint16_t>(hook); }
    void Add(Hooks others) { _hooks |= others._hooks; }

private:
    uint16_t _hooks = 0;
};
