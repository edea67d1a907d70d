#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Plays on and on as somebody with a finger would, so that whoever watches sees what players will see: takes what home has to
// give, starts the next level, plays or loses it, and comes home again. Lives don't run out, and nothing is explained.
class AutoBotPlayer : public ActorSingletonPersistent<AutoBotPlayer> {
public:
    static void Begin();  // at double speed

    // Once it is switched off, the level that is open is still played to its end.
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const { return _isEnabled; }

    struct Results {
        int won = 0, lost = 0;
        int failed = 0;  // something went wrong there; the log says what
        int Levels() const { return won + lost + failed; }
    };
    const Results& SoFar() const { return _results; }

private:
    Routine Play();
    Routine StartLevel();
    Routine PlayLevel();
    void BeginAnew();

    bool _isEnabled = false;
    RunningRoutine _play;
    Results _results;
};
