#pragma once

#include "Model/BaseModel.h"
#include "Model/Tutorial/TutorialStep.h"

// What has still to be explained, what is being explained, and what was finished for good.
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
    void ClearAll();  // as if all had been explained

private:
    bool CheckSavedInCompleted(TutorialStep step, bool saveInCompleted);
    void OnStepsChanged();

    std::vector<TutorialStep> _tutorialSteps;  // still to come
    std::vector<TutorialStep> _inProgress;
    bool _isFirstSession = false;
    bool _isFollowed = false;  // from the first finish on the document follows every change
};
