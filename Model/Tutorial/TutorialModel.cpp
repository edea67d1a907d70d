#include "Model/Tutorial/TutorialModel.h"

#include "Model/ModelOrder.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/UserDataOrder.h"
#include "Records/Login/LoginMessages.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Analytics/MmpTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "Utility/Contains.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

using Steps = std::vector<TutorialStep>;

// Reads the steps that the player still has to see. The document has two lists of them. A new player only has UncompletedTutorials. Once a
// step is finished, both lists are saved, and `savedSteps` counts.
void TutorialModel::Initialize(const LoginResponse& loginResponse, UserData& data) {
    _isFirstSession = loginResponse.justRegistered;
    _isSavingSteps = false;
    _inProgress.clear();

    auto& uncompleted = data.Get<TutorialDefinition>().UncompletedTutorials;
    auto& savedSteps = data.Get<Steps>();
    if (savedSteps.empty()) {
        _tutorialSteps = uncompleted;
        return;
    }

    _tutorialSteps = savedSteps;
    if (uncompleted.empty())
        return;

    // Only savedSteps counts, but the saved document contains both lists. So also add its steps to the other list.
    for (auto step : _tutorialSteps)
        if (!Contains(uncompleted, step))
            uncompleted.push_back(step);
}

bool TutorialModel::IsFinishedFirstLevel() const { return Data<ProgressionData>().currentUserJourneyLevel > 1; }

// Whether the player has seen this step. A step that is newer than the saved game is in no list of the document. It counts as finished,
// unless `checkInFinished` is true: then the step must be in the list of completed steps.
bool TutorialModel::IsTutorialFinished(TutorialStep step, bool checkInFinished) const {
    if (Contains(_tutorialSteps, step))
        return false;
    return !checkInFinished || Contains(Data<TutorialDefinition>().CompletedTutorials, step);
}

bool TutorialModel::IsTutorialInProgress(TutorialStep step) const { return Contains(_inProgress, step); }

// Stores the steps that the player still has to see in the document.
void TutorialModel::OnStepsChanged() {
    if (!_isSavingSteps)  // no step was finished since the login
        return;

    Data<TutorialDefinition>().UncompletedTutorials = _tutorialSteps;
    Data<Steps>() = _tutorialSteps;
}

void TutorialModel::MarkAsInProgress(TutorialStep step) {
    _inProgress.push_back(step);
    if (!Contains(_tutorialSteps, step)) {
        _tutorialSteps.push_back(step);
        OnStepsChanged();
    }
    AnalyticsTracker::LogEvent("TutorialStarted", {{"step", static_cast<int>(step)}});
}

void TutorialModel::MarkAsNotInProgress(TutorialStep step) { std::erase(_inProgress, step); }

// Removes a step that the player has seen from the list of steps to show. If `saveInCompleted` is true, also adds it to the list of
// completed steps, which some callers of IsTutorialFinished() check.
void TutorialModel::FinishTutorial(TutorialStep step, bool saveInCompleted) {
    bool isAlreadyFinished = IsTutorialFinished(step, /*checkInFinished=*/false);  // only checks the list of steps to show
    if (isAlreadyFinished) {
        bool isChanged = CheckSavedInCompleted(step, saveInCompleted);  // adds the step to the completed ones if saveInCompleted is true
        if (isChanged)
            SaveState();
        return;
    }

    std::erase(_tutorialSteps, step);
    AnalyticsTracker::LogEvent("FinishTutorial", {{"step", NameOf(step)}});
    MarkAsNotInProgress(step);
    _isSavingSteps = true;  // from now on, OnStepsChanged stores the steps to show in the document
    OnStepsChanged();
    if (step == TutorialStep::PlayNextLevelTutorial)
        MmpTracker::LogEvent("tutorial_complete");

    CheckSavedInCompleted(step, saveInCompleted);
    SaveState();
}

bool TutorialModel::CheckSavedInCompleted(TutorialStep step, bool saveInCompleted) {
    auto& completed = Data<TutorialDefinition>().CompletedTutorials;
    if (!saveInCompleted || Contains(completed, step))
        return false;

    completed.push_back(step);
    return true;
}

void TutorialModel::ClearAll() {
    _tutorialSteps.clear();
    _inProgress.clear();
    OnStepsChanged();
    for (auto& step : GetEnumNames(TutorialStep{}))
        CheckSavedInCompleted(static_cast<TutorialStep>(step.value), /*saveInCompleted=*/true);
}

// While the app is closed, reminds the player to come back, on several days of the next weeks.
void TutorialModel::ScheduleNotifications() {
    auto now = TimeUtil::ConvertToLocal(DeviceClock::UtcNow());  // the device uses its own clock for notifications
    auto remind = [&](std::string_view title, std::string_view body, TimeSpan after) {
        GameNotificationsManager::ScheduleNotification(Words::Translate(title), Words::Translate(body), now + after);
    };

    if (_isFirstSession)
        remind("Tutorials/tansy_callback_notification_title", "Tutorials/tansy_callback_notification_body",
               TimeSpan::FromSeconds(4 * 3600));

    // Once the daily bonus is unlocked, it has its own notifications for the first days. Before that, a reminder comes every second day.
    struct Days {
        int first, last, step;
    };
    bool hasDailyBonus = LastLevelWon() > DailyBonusSettings::Instance().unlockLevel;
    auto days = hasDailyBonus ? Days{3, 7, 1} : Days{2, 26, 2};
    for (int day = days.first; day <= days.last; day += days.step)
        remind("Tutorials/tutorial_retention_title", "Tutorials/tutorial_retention_notification", TimeSpan::FromDays(day));

    // This reminder has another text. Before the daily bonus is unlocked, it comes in addition to the one of the same day.
    remind("LocalNotifications/your_solitaire_game_retention_title", "LocalNotifications/your_solitaire_game_retention_body",
           TimeSpan::FromDays(14));
}

MODEL(TutorialModel)
PART_OF_USER_DATA(std::vector<TutorialStep>, TutorialSteps)  // the steps that the player still has to see
PART_OF_USER_DATA(TutorialDefinition, TutorialInfo)
