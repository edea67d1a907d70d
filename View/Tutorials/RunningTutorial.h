#pragma once

#include "Model/Tutorial/TutorialStep.h"

// A step that is being explained, while this lives:
//
//     RunningTutorial tutorial(TutorialStep::TasksIntroduction);
//     if (!tutorial)
//         co_return;  // known already, or explained somewhere else right now
//     …
//     tutorial.End();
//
// What ends before is open again, and comes with the next occasion.
class RunningTutorial {
public:
    // With `isRecorded`, whoever is done with it but has no record of it sees it once more.
    explicit RunningTutorial(TutorialStep step, bool isRecorded = false);
    RunningTutorial(const RunningTutorial&) = delete;
    ~RunningTutorial();
    explicit operator bool() const { return _hasStarted; }

    static bool CanStart(TutorialStep step, bool isRecorded = false);
    void End();

private:
    const TutorialStep _step;
    const bool _isRecorded;
    bool _hasStarted = false;
};
