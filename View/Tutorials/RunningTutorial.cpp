#include "View/Tutorials/RunningTutorial.h"

#include "Model/Tutorial/TutorialModel.h"

static TutorialModel& Model() { return TutorialModel::Instance(); }

bool RunningTutorial::CanStart(TutorialStep step, bool isRecorded) {
    return !Model().IsTutorialInProgress(step) && !Model().IsTutorialFinished(step, isRecorded);
}

RunningTutorial::RunningTutorial(TutorialStep step, bool isRecorded)
    : _step(step),
      _isRecorded(isRecorded),
      _hasStarted(CanStart(step, isRecorded)) {
    if (_hasStarted)
        Model().MarkAsInProgress(step);
}

RunningTutorial::~RunningTutorial() {
    if (_hasStarted)
        Model().MarkAsNotInProgress(_step);
}

void RunningTutorial::End() { Model().FinishTutorial(_step, _isRecorded); }
