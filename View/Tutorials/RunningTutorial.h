#pragma once

#include "Model/Tutorial/TutorialStep.h"

// Marks a tutorial step as running while this object exists:
//
//     RunningTutorial tutorial(TutorialStep::TasksIntroduction);
//     if (!tutorial)
//         co_return;  // known already, or explained somewhere else right now
//     …
//     tutorial.MarkAsSeen();
//
// Without MarkAsSeen(), the tutorial is shown again on the next occasion.
class RunningTutorial {
public:
    // alsoForOldSaves: players whose save is older than this tutorial see it, too. Otherwise it counts as seen for them.
    explicit RunningTutorial(TutorialStep step, bool alsoForOldSaves = false);
    RunningTutorial(const RunningTutorial&) = delete;
    ~RunningTutorial();
    explicit operator bool() const { return _hasStarted; }

    static bool CanStart(TutorialStep step, bool alsoForOldSaves = false);
    void MarkAsSeen();  // the player never gets this tutorial again

private:
    const TutorialStep _step;
    const bool _alsoForOldSaves;
    bool _hasStarted = false;
};
