#include "View/Home/PlayButtonController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(PlayButtonController, Component, difficultyOutline, levelLabel, difficultyLabel, flyingTransform, OnPlayButtonClicked)

void PlayButtonController::UpdateButtonView() {
    auto& progression = ProgressionModel::Instance();
    levelLabel->text = progression.IsEndGame() ? Words::Translate("play_button_end_game")
                                               : StringExtensions::SwapPlaceholders(Words::Translate("play_btn_level"),
                                                                                    {std::to_string(progression.WonLevels() + 1)});
    struct Look {
        const char *outline, *difficulty;
    };
    auto difficulty = progression.NexLevel().UserDifficulty;
    auto look = difficulty == LevelDifficulty::Hard        ? Look{"hard", "play_button_difficulty_hard"}
                : difficulty == LevelDifficulty::ExtraHard ? Look{"extra_hard", "play_button_difficulty_extra_hard"}
                : difficulty == LevelDifficulty::Bonus     ? Look{"bonus", nullptr}
                                                           : Look{"garden", nullptr};
    difficultyOutline->SetSprite(Compose("play_button_outline_", look.outline));
    if (look.difficulty)
        difficultyLabel->term = look.difficulty;
    else
        difficultyLabel->Object().SetActive(false);
    if (difficulty == LevelDifficulty::Bonus)
        levelLabel->text = Words::Translate("play_button_bonus_level");
}

void PlayButtonController::OnPlayButtonClicked() { StartLevelPopup::Play(); }
