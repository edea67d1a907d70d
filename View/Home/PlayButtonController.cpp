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
    PopupManager::Instance().OnPopupShown.Subscribe(*this, [this] { _tappedLabel.clear(); });
    UpdateButtonView();
}

void PlayButtonController::UpdateButtonView() {
    auto& progression = ProgressionModel::Instance();
    auto round = LevelRound::Next();
    auto count = [](const char* term, int number) {
        return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(number)});
    };
    levelLabel->text = round                     ? count(round->playLabel, round->number)
                       : progression.IsEndGame() ? Words::Translate("play_button_end_game")
                                                 : count("play_btn_level", progression.WonLevels() + 1);
    struct Look {
        const char *outline, *difficulty;
    };
    auto difficulty = progression.NexLevel().UserDifficulty;
    auto look = difficulty == LevelDifficulty::Hard        ? Look{"hard", "play_button_difficulty_hard"}
                : difficulty == LevelDifficulty::ExtraHard ? Look{"extra_hard", "play_button_difficulty_extra_hard"}
                : difficulty == LevelDifficulty::Bonus     ? Look{"bonus", nullptr}
                                                           : Look{"garden", nullptr};
    difficultyOutline->SetSprite(Compose("play_button_outline_", look.outline));
    difficultyLabel->Object().SetActive(look.difficulty && !round);
    if (look.difficulty)
        difficultyLabel->term = look.difficulty;
    if (difficulty == LevelDifficulty::Bonus)
        levelLabel->text = Words::Translate("play_button_bonus_level");
}

void PlayButtonController::OnPlayButtonClicked() {
    if (Input::IsEnabled())
        StartLevelPopup::Play();
    else
        _tappedLabel = levelLabel->text;
}

void PlayButtonController::FollowEarlyTap() {
    if (std::exchange(_tappedLabel, {}) == levelLabel->text && Finger::FindPlaceOn(Object()))
        StartLevelPopup::Play();
}
