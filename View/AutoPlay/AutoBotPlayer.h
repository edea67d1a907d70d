#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Plays the game endlessly by simulated taps, so that a developer can watch what players see: collects what the home screen offers, plays
// the next level, and returns home whether it is won or lost. Lives don't run out, and there are no tutorials.
class AutoBotPlayer : public ActorSingletonPersistent<AutoBotPlayer> {
public:
    static void Begin();  // at double speed

    // After SetEnabled(false), the automatic player still finishes the open level.
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const { return _isEnabled; }

    struct Results {
        int won = 0, lost = 0;
        int failed = 0;  // given up because of an error, which is in the log
        int Levels() const { return won + lost + failed; }
    };
    const Results& ResultsSoFar() const { return _results; }

private:
    Routine Play();
    Routine StartLevel();
    Routine PlayLevel();
    void ReturnHomeAfterError();

    bool _isEnabled = false;
    RunningRoutine _play;
    Results _results;
};
