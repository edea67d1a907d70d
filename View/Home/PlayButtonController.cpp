#include "View/Home/PlayButtonController.h"

#include "Engine/Input/Finger.h"
#include "Engine/Input/Input.h"
#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Model/Progression/ProgressionModel.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Level/LevelRounds.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(PlayButtonController, Component, button, difficultyOutline, levelLabel, difficultyLabel, flyingTransform, OnPlayButtonClicked)

void PlayButtonController::OnStarted() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &PlayButtonController::UpdateButtonView);  // events may change the text
    PopupManager::Instance().OnPopupShown.Subscribe(*this, [this] { _tappedLabel.clear(); });  // forgets an early tap
    UpdateButtonView();
}

static std::string TranslateWithNumber(const char* term, int number) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(number)});
}

// Returns the text of the button, for example "Level 12". `round` is empty unless the player takes part in an event that counts levels in
// rounds.
static std::string GetLevelText(const std::optional<LevelRound>& round) {
    auto& progression = ProgressionModel::Instance();
    if (progression.NexLevel().UserDifficulty == LevelDifficulty::Bonus)
        return Words::Translate("play_button_bonus_level");
    if (round)
        return TranslateWithNumber(round->playLabel, round->number);
    if (progression.IsEndGame())
        return Words::Translate("play_button_end_game");
    return TranslateWithNumber("play_btn_level", progression.WonLevels() + 1);
}

struct DifficultyLook {
    const char* outline;
    const char* labelTerm;  // null if the button doesn't name the difficulty
};

static DifficultyLook GetDifficultyLook(LevelDifficulty difficulty) {
    switch (difficulty) {
    case LevelDifficulty::Hard: return {"hard", "play_button_difficulty_hard"};
    case LevelDifficulty::ExtraHard: return {"extra_hard", "play_button_difficulty_extra_hard"};
    case LevelDifficulty::Bonus: return {"bonus", nullptr};
    default: return {"garden", nullptr};
    }
}

// Shows the next level in the colour of its difficulty. During an event that counts levels in rounds, shows the round instead.
void PlayButtonController::UpdateButtonView() {
    auto round = LevelRound::Next();
    levelLabel->text = GetLevelText(round);

    auto look = GetDifficultyLook(ProgressionModel::Instance().NexLevel().UserDifficulty);
    difficultyOutline->SetSprite(Compose("play_button_outline_", look.outline));
    difficultyLabel->Object().SetActive(look.labelTerm && !round);
    if (look.labelTerm)
        difficultyLabel->term = look.labelTerm;
}

// While taps are disabled, only remembers the tap. HandleEarlyTap() starts the level later.
void PlayButtonController::OnPlayButtonClicked() {
    if (Input::IsEnabled())
        StartLevelPopup::Play();
    else
        _tappedLabel = levelLabel->text;
}

// Starts the level if the player has tapped the button while taps were disabled. Ignores the tap if the button shows another level now, or
// if something covers the button.
void PlayButtonController::HandleEarlyTap() {
    bool wasTappedForThisLevel = _tappedLabel == levelLabel->text;
    _tappedLabel.clear();
    if (wasTappedForThisLevel && Finger::FindTapPoint(Object()))
        StartLevelPopup::Play();
}
