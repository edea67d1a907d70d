#include "View/Tutorials/RunningTutorial.h"

#include "Model/Tutorial/TutorialModel.h"

static TutorialModel& Model() { return TutorialModel::Instance(); }

// Returns whether the player hasn't seen this tutorial yet, and it isn't running now.
bool RunningTutorial::CanStart(TutorialStep step, bool alsoForOldSaves) {
    return !Model().IsTutorialInProgress(step) && !Model().IsTutorialFinished(step, /*checkInFinished=*/alsoForOldSaves);
}

RunningTutorial::RunningTutorial(TutorialStep step, bool alsoForOldSaves)
    : _step(step),
      _alsoForOldSaves(alsoForOldSaves),
      _hasStarted(CanStart(step, alsoForOldSaves)) {
    if (_hasStarted)
        Model().MarkAsInProgress(step);
}

RunningTutorial::~RunningTutorial() {
    if (_hasStarted)
        Model().MarkAsNotInProgress(_step);
}

void RunningTutorial::MarkAsSeen() { Model().FinishTutorial(_step, /*saveInCompleted=*/_alsoForOldSaves); }
