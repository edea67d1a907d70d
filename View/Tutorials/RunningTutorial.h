#pragma once

#include "Model/Tutorial/TutorialStep.h"

// Marks a tutorial step as running while this object exists:
//
//     RunningTutorial tutorial(TutorialStep::TasksIntroduction);
//     if (!tutorial)
//         co_return;  // known already, or explained somewhere else right now
//     …
//     tutorial.End();
//
// Without End(), the step isn't finished, and the tutorial is shown again on the next occasion.
class RunningTutorial {
public:
    // isRecorded: the step counts as finished only if the save has a record of that. Saves that are older than the
    // step have none, so their players see it, too.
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
