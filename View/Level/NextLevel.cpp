#include "View/Level/NextLevel.h"

#include "Model/Wallet/WalletModel.h"
#include "Utility/Words.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/AlertPopup.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

void NextLevel::AskToEndGame(LevelViewController& level) {
    bool isFree = WalletModel::Instance().LivesUnlimited();
    auto price = isFree ? "quit_level_unlimited_lives_description" : "quit_level_lose_life_description";
    AlertPopup::Show(Words::Translate("quit_level_popup_title"), Words::Translate(price),
                     {level, [&level](bool isYes) {
        // Whoever has cleared the table has won, also while the last card flies.
                          bool isOver =
                              level.IsSettled() || level.SolitaireEngine().GetEndResult().LevelCurrentState != LevelCurrentState::Continue;
                          if (!isYes || isOver)
                              return;
                          level.QuitLevel(QuitReason::RegularEndGame);
                          StartLevelPopup::Show(level, {});
                      }});
}
