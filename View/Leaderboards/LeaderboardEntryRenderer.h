#pragma once

#include "Engine/Lists/Spool.h"
#include "Records/Leaderboards/LeaderboardMessages.h"
#include "View/User/UserProfileComponent.h"
#include "View/User/UsernameViewController.h"

// A player's row in a leaderboard. Its data is a `const LeaderboardUser*`, even if an event has its own class for
// its players: create the items with ItemsOf<LeaderboardUser>().
class LeaderboardEntryRenderer : public SpoolRenderer {
public:
    Ref<SceneObject> currentUserSprite;  // marks the player's own row
    Ref<AtlasImage> positionImage;       // shown for the first three places

    // These may be empty:
    Ref<Label> positionLabel;
    Ref<UsernameViewController> usernameViewController;
    Ref<UserProfileComponent> userProfileComponent;
    Ref<Label> scoreLabel, guildName;
    Ref<AtlasImage> guildLogo;
    Ref<SceneObject> solitaireLeagueHolder;
    Ref<Label> solitaireLeaguePoints;

    const LeaderboardUser* Player() const;  // null before the row has data

    static void ShowPositionImage(AtlasImage& image, int position);

protected:
    void OnCreated() override;
    void OnDataChanged() override;
    void ShowPlayer(const LeaderboardUser& player);
    virtual int Position() const { return Index + 1; }
    virtual void UpdateScore(int32_t points);
    virtual void OnClick();
    virtual void UpdatePositionImage(AtlasImage& image, int position) { ShowPositionImage(image, position); }

private:
    void ShowGuild(const GuildInfo* guild, bool isMe);

    Colour _guildNameColour;
};

// Returns the items for a list of players or teams. They point into `rows`, which must live as long as the list shows them.
template <class Row, class Rows>
std::vector<std::any> ItemsOf(const Rows& rows) {
    std::vector<std::any> items;
    items.reserve(rows.size());
    for (const Row& row : rows)
        items.emplace_back(&row);
    return items;
}
