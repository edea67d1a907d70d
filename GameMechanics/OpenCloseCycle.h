#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/UndoLog.h"
#include "Utility/Log.h"

// The state of something that covers cards and opens and closes by itself after fixed numbers of moves, such as a box or window blinds.
// Open() opens it early without changing the counter.
class OpenCloseCycle {
public:
    explicit OpenCloseCycle(const BoxEffectSettings& settings)
        : _settings(settings),
          _state{settings.StartOpen, settings.InitialCounter > 0 ? settings.InitialCounter : Duration(settings.StartOpen)} {}

    bool IsOpen() const { return _state.isOpen; }
    int32_t Counter() const { return _state.counter; }  // moves until it opens or closes
    std::string Describe() const { return Compose(_state.isOpen ? "open" : "closed", " for ", _state.counter); }

    // Chooses at random whether to start open, if the settings say so. Doesn't change the counter, although it was set for the state
    // in the settings: saved seeds must reproduce the same game.
    void ChooseStartState(CardRandomnessProvider& random) {
        if (_settings.RandomStartOpen)
            _state.isOpen = random.NextBoolean();
    }
    void CountMove(const BaseUserAction& move) {
        _undoLog.SaveOldValue(move, _state);
        if (--_state.counter <= 0)
            _state = {!_state.isOpen, Duration(!_state.isOpen)};
    }
    void Open(const BaseUserAction& move) {
        if (_state.isOpen)
            return;
        _undoLog.SaveOldValue(move, _state);
        _state.isOpen = true;
    }
    void Restore(const BaseUndoAction& undo) { _undoLog.Restore(undo, _state); }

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
    State _state;
    UndoLog<State> _undoLog;
};
