#pragma once

#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/List.h"

#include <optional>

// Stores the old values of a member of an element, effect or rule that moves can change, so that an undo can restore them:
//
//     void OnUserAction(BaseUserAction& move) override { _before.Remember(move, std::exchange(_count, _count - 1)); }
//     void OnUndoAction(BaseUndoAction& undo) override { _before.TakeBack(undo, _count); }
//
// TakeBack() does nothing if the undone move hadn't changed the member. Moves are undone in reverse order, so an entry with a higher
// number than the undone move comes from one of its follow-up moves.
template <class T>
class UndoLog {
public:
    void Remember(const BaseUserAction& move, T before) { _entries.push_back({move.Number, std::move(before)}); }

    std::optional<T> TakeBack(const BaseUndoAction& undo) {
        if (_entries.empty() || !undo.Owner || _entries.back().move < undo.Owner->Number)
            return std::nullopt;
        auto before = std::move(_entries.back().before);
        _entries.pop_back();
        return before;
    }
    bool TakeBack(const BaseUndoAction& undo, T& value) {
        auto before = TakeBack(undo);
        if (before)
            value = std::move(*before);
        return before.has_value();
    }

private:
    struct Entry {
        uint64_t move;
        T before;
    };
    List<Entry, 2> _entries;
};
