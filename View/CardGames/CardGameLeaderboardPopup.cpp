#include "View/CardGames/CardGameLeaderboardPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CardGames/CardGameModel.h"
#include "Utility/Contains.h"
#include "View/Common/Toast.h"

COMPONENT(CardGameLeaderboardPopup, CompetitionLeaderboard)

// Opens the ranking of all players of a card game. It is empty until the server has answered.
Ref<CardGameLeaderboardPopup> CardGameLeaderboardPopup::Show(std::string_view path, CardGameModel& game) {
    auto record = std::make_shared<const CompetitionRecord>(CompetitionRecord{.id = game.Id(), .endTimestamp = game.EndTimestamp()});
    auto popup = Open<CardGameLeaderboardPopup>(path, std::move(record));
    popup->_game = &game;
    return popup;
}

// Fetches the ranking, or closes the popup if the server doesn't answer.
Routine CardGameLeaderboardPopup::Fetch() {
    co_await _game->FetchLeaderboards();
    co_await NextFrame();  // without a network the call above returns at once, before the popup has opened
    if (_game->Leaderboard())
        co_return;

    Close();
    Toast::ShowNoAnswer(ToastPlace::Top);  // at the top, so that the toast doesn't cover the buttons
}

std::shared_ptr<const CompetitionRecord> CardGameLeaderboardPopup::FindLatestRecord() const { return _game->Leaderboard(); }

// Keeps the player's own row in sight, unless the player has no points yet.
void CardGameLeaderboardPopup::PinOwnRow() {
    const LeaderboardUser* me = Record().me;
    if (!me || me->points <= 0) {
        pinnedRow->Pin(-1);  // none
        return;
    }

    auto& users = Record().users;
    bool isInList = Contains(users, me);
    if (isInList)
        pinnedRow->PinMe();
    else
        pinnedRow->Pin(Record().position, me);
}
