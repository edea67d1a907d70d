#include "View/Level/NextLevel.h"

#include "Engine/Scene/World.h"
#include "Services/Preferences/UserKeystore.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Words.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/AlertPopup.h"

namespace {
constexpr std::string_view LevelKey = "level";

int Reached() { return std::max(1, static_cast<int>(UserKeystore::GetLong(LevelKey))); }

void StartLevel() { World::Get().LoadScene("LevelScene"); }

std::string Text(std::string_view term) { return Words::Translate(term); }
}  // namespace

void NextLevel::SetReached(int level) { UserKeystore::AddLong(LevelKey, level); }

LevelConfig NextLevel::CreateConfig() {
    int last = 1;
    while (LevelSettingsLoader::Exists(last + 1))
        ++last;
    int level = (Reached() - 1) % last + 1;
    LevelConfig config;
    config.LevelSettings = LevelSettingsLoader::Load(level).CloneInput();
    config.LevelJourneySettings.InternalLevel = level;
    return config;
}

void NextLevel::OnLoadFailed(LevelViewController& level) {
    level.EnableInteractions();
    AlertPopup::Show(Text("level_load_failed_title"), Text("level_load_failed"), [](bool) { StartLevel(); }, Text("start_popup_btn_try_again"), {},
                     AlertType::Ok);
}

void NextLevel::AskToEndGame(LevelViewController& level) {
    AlertPopup::Show(Text("quit_level_popup_title"), Text("quit_level_question"), {level, [&level](bool isYes) {
                         if (!isYes || level.IsSettled())
                             return;
                         level.QuitLevel(QuitReason::RegularEndGame);
                         Finish(level, {LevelCurrentState::Lost, 0, QuitReason::RegularEndGame});
                     }});
}

void NextLevel::OnLevelFinished(const LevelEndResultState& result) {
    if (result.LevelCurrentState == LevelCurrentState::Won)
        SetReached(Reached() + 1);
}

void NextLevel::Finish(LevelViewController&, const LevelEndResultState& result) {
    bool isWon = result.LevelCurrentState == LevelCurrentState::Won;
    AlertPopup::Show(Text(isWon ? "level_won_title" : "level_lost_title"), Text(isWon ? "level_won" : "level_lost"), [](bool) { StartLevel(); },
                     Text(isWon ? "level_won_next" : "start_popup_btn_try_again"), {}, AlertType::Ok);
}
