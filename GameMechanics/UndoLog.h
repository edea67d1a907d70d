#pragma once

#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/List.h"

#include <optional>

// Stores the old values of a member of an element, effect or rule that moves can change, so that an undo can restore them:
//
//     _undoLog.SaveOldValue(move, _count);  // in OnUserAction(), before it changes the member
//     _undoLog.Restore(undo, _count);  // in OnUndoAction()
//
// Restore() does nothing if the undone move hadn't changed the member. Moves are undone in reverse order, so an entry with a higher
// number than the undone move comes from one of its follow-up moves.
template <class T>
class UndoLog {
public:
    void SaveOldValue(const BaseUserAction& move, T oldValue) { _entries.push_back({move.Number, std::move(oldValue)}); }

    std::optional<T> Restore(const BaseUndoAction& undo) {
        if (_entries.empty() || !undo.Owner || _entries.back().move < undo.Owner->Number)
            return std::nullopt;
        auto oldValue = std::move(_entries.back().oldValue);
        _entries.pop_back();
        return oldValue;
    }
    bool Restore(const BaseUndoAction& undo, T& value) {
        auto oldValue = Restore(undo);
        if (oldValue)
            value = std::move(*oldValue);
        return oldValue.has_value();
    }

private:
    struct Entry {
        uint64_t move;
        T oldValue;
    };
    List<Entry, 2> _entries;
};
