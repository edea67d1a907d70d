#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/UndoLog.h"
#include "Utility/Log.h"

// What covers cards and opens and closes by itself, after so many moves each. It may be opened early; the count goes on.
class OpenCloseCycle {
public:
    explicit OpenCloseCycle(const BoxEffectSettings& settings)
        : _settings(settings),
          _now{settings.StartOpen, settings.InitialCounter > 0 ? settings.InitialCounter : Duration(settings.StartOpen)} {}

    bool IsOpen() const { return _now.isOpen; }
    int32_t Counter() const { return _now.counter; }  // moves until it changes
    std::string Describe() const { return Compose(_now.isOpen ? "open" : "closed", " for ", _now.counter); }

    // The count stays that of the state in the level file: stored seeds rest on it.
    void Begin(CardRandomnessProvider& random) {
        if (_settings.RandomStartOpen)
            _now.isOpen = random.NextBoolean();
    }
    void Count(const BaseUserAction& move) {
        _before.Remember(move, _now);
        if (--_now.counter <= 0)
            _now = {!_now.isOpen, Duration(!_now.isOpen)};
    }
    void Open(const BaseUserAction& move) {
        if (_now.isOpen)
            return;
        _before.Remember(move, _now);
        _now.isOpen = true;
    }
    void TakeBack(const BaseUndoAction& undo) { _before.TakeBack(undo, _now); }

    static std::string FindFault(const BoxEffectSettings& settings) {
        if (settings.OpenDuration <= 0)
            return "Open duration for box is 0";
        return settings.CloseDuration <= 0 ? "Close duration for box is 0" : "";
    }

private:
    struct State {
        bool isOpen;
        int32_t counter;
    };

    int32_t Duration(bool isOpen) const { return isOpen ? _settings.OpenDuration : _settings.CloseDuration; }

    BoxEffectSettings _settings;
    State _now;
    UndoLog<State> _before;
};
