#include "View/MiniGames/MiniGameIcon.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/LiveEvents/EventTime.h"
#include "View/LiveEvents/LiveEventPopups.h"

COMPONENT(MiniGameIcon, EventIcon, preview, claimTerm)

void MiniGameIcon::OnCreated() {
    EventIcon::OnCreated();
    Game().ModelUpdated.Subscribe(*this, &MiniGameIcon::Refresh);
}

// The icon shows from which level on the game can be played, then the remaining time. While the player can pay for a move, some games show
// another text instead. Returns nothing if there is no game, which hides the icon.
std::optional<std::string> MiniGameIcon::FindTimeLabel() const {
    auto& game = Game();
    if (game.ShowPreview())
        return GetUnlockLabel(game.UnlockLevel());
    if (!game.ShowEvent())
        return std::nullopt;

    bool canPlay = game.Currency() > 0;
    if (canPlay && !claimTerm.empty())
        return Words::Translate(claimTerm);
    return GetEventTimeLabel(game.EndTimestamp());
}

void MiniGameIcon::OnClick() {
    if (Game().IsUnlocked())
        OpenGame();
    else
        LiveEventPreviewPopup::Show(preview, Game().UnlockLevel());
}

void MiniGameIcon::FlyEarnedCurrency(const LevelOutcome& outcome) {
    if (outcome.IsWon() && Game().IsActive())
        FlyPoints(Game().CurrencyEarnedIn(*outcome.level), "");
}
