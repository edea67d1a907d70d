#pragma once

#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/List.h"

#include <optional>

// Stores the old values of something that moves change in an element, an effect or a rule, so that an undo can restore them:
//
//     void OnUserAction(BaseUserAction& move) override { _before.Remember(move, std::exchange(_count, _count - 1)); }
//     void OnUndoAction(BaseUndoAction& undo) override { _before.TakeBack(undo, _count); }
//
// TakeBack() does nothing if the undone move had changed nothing here. Newer moves have always been undone before, so an entry with a
// higher number than the move comes from one of its follow-ups.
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
