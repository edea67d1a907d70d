#include "View/Level/NextLevel.h"

#include "Model/Level/LevelModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Words.h"
#include "View/Level/LevelStarter.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/AlertPopup.h"

namespace {
std::string Text(std::string_view term) { return Words::Translate(term); }
Ref<AlertPopup> question;
}  // namespace

// The level was never played: its life comes back.
void NextLevel::OnLoadFailed(LevelViewController& level) {
    WalletModel::Instance().RemoveReserveLineOnQuit();
    level.EnableInteractions();
    AlertPopup::Show(
        Text("level_load_failed_title"), Text("level_load_failed"), [](bool) { LevelStarter::StartNextLevel(); },
        Text("start_popup_btn_try_again"), {}, AlertType::Ok);
}

void NextLevel::AskToEndGame(LevelViewController& level) {
    bool isFree = WalletModel::Instance().LivesUnlimited();
    auto price = Text(isFree ? "quit_level_unlimited_lives_description" : "quit_level_lose_life_description");
    question = AlertPopup::Show(Text("quit_level_popup_title"), price,
                                {level, [&level](bool isYes) {
        // Whoever has cleared the table has won, also while the last card flies.
                                     bool isOver = level.IsSettled() ||
                                                   level.SolitaireEngine().GetEndResult().LevelCurrentState != LevelCurrentState::Continue;
                                     if (!isYes || isOver)
                                         return;
                                     level.QuitLevel(QuitReason::RegularEndGame);
                                     Finish(false);
                                 }});
}

void NextLevel::Finish(bool isWon) {
    if (question)
        question->Close();
    bool hadCards = LevelModel::Instance().LevelFinishedArgs->RemainingCards > 0;
    auto message = isWon ? "level_won" : hadCards ? "quit_level_question" : "level_lost";
    AlertPopup::Show(
        Text(isWon ? "level_won_title" : "level_lost_title"), Text(message), [](bool) { LevelStarter::StartNextLevel(); },
        Text(isWon ? "level_won_next" : "start_popup_btn_try_again"), {}, AlertType::Ok);
}
