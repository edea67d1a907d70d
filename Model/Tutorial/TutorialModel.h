#pragma once

#include "Model/BaseModel.h"
#include "Model/Tutorial/TutorialStep.h"

// Knows which tutorial steps the player still has to see, which are running, and which are finished.
class TutorialModel : public BaseModel<TutorialModel> {
public:
    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void ScheduleNotifications() override;

    bool IsFinishedFirstLevel() const;
    bool IsTutorialFinished(TutorialStep step, bool checkInFinished) const;
    bool IsTutorialInProgress(TutorialStep step) const;
    void MarkAsInProgress(TutorialStep step);
    void MarkAsNotInProgress(TutorialStep step);
    void FinishTutorial(TutorialStep step, bool saveInCompleted);
    void ClearAll();  // marks all steps as finished

private:
    // Adds the step to the completed ones if `saveInCompleted` is true. Returns false if nothing has changed.
    bool CheckSavedInCompleted(TutorialStep step, bool saveInCompleted);
    void OnStepsChanged();

    std::vector<TutorialStep> _tutorialSteps;  // the steps that the player still has to see
    std::vector<TutorialStep> _inProgress;
    bool _isFirstSession = false;
    bool _isSavingSteps = false;  // if true, changes are stored in the document; true after the first finished step since the login
};
