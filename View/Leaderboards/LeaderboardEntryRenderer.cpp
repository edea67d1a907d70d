#include "View/Leaderboards/LeaderboardEntryRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/User/ProfileInfoTooltip.h"

COMPONENT(LeaderboardEntryRenderer, SpoolRenderer, currentUserSprite, positionLabel, positionImage, usernameViewController,
          userProfileComponent, scoreLabel, guildName, guildLogo, solitaireLeagueHolder, solitaireLeaguePoints, OnClick)

void LeaderboardEntryRenderer::OnCreated() {
    if (guildName)
        _guildNameColour = guildName->colour;
}

const LeaderboardUser* LeaderboardEntryRenderer::Player() const {
    auto* player = DataAs<const LeaderboardUser*>();
    return player ? *player : nullptr;
}

void LeaderboardEntryRenderer::OnDataChanged() {
    if (auto* player = Player())
        ShowPlayer(*player);
}

// Shows a player with points, place and team. Templates leave out what their leaderboard doesn't need.
void LeaderboardEntryRenderer::ShowPlayer(const LeaderboardUser& player) {
    auto& user = player.userMsg.GetProperUserInfo();
    if (usernameViewController)
        usernameViewController->SetUser(user);
    if (userProfileComponent)
        userProfileComponent->SetUser(user);
    UpdateScore(player.points);

    // A leaderboard contains only the best players. If this player isn't one of them but has a row at the end, the server has sent the
    // place.
    int position = player.MyForcedPosition >= 0 ? player.MyForcedPosition : Position();
    UpdatePositionImage(*positionImage, position);
    if (positionLabel)
        positionLabel->SetText(std::to_string(position));

    currentUserSprite->SetActive(user.IsMe());
    if (solitaireLeagueHolder) {
        solitaireLeagueHolder->SetActive(player.solitaireLeaguePoints > 0);
        solitaireLeaguePoints->SetText(ShopUtil::GetCoinAmountLabel(player.solitaireLeaguePoints));
    }
    ShowGuild(user.GetProperGuild(), user.IsMe());
}

// Shows the name and the emblem of the player's team, in another colour on the player's own row, which has another background.
void LeaderboardEntryRenderer::ShowGuild(const GuildInfo* guild, bool isMe) {
    static const Colour colourOnOwnRow = Colour::Of("#6B420C");
    bool hasGuild = guild && guild->id > 0;
    if (guildName) {
        guildName->Object().SetActive(hasGuild && !guild->name.empty());
        guildName->SetText(hasGuild ? guild->name : "");
        guildName->colour = isMe ? colourOnOwnRow : _guildNameColour;
    }
    if (guildLogo)
        guildLogo->SetSprite(VisualSettings::Instance().GetGuildEmblem(hasGuild ? guild->logo : ""));
}

void LeaderboardEntryRenderer::UpdateScore(int32_t points) {
    if (scoreLabel)
        scoreLabel->SetText(ShopUtil::GetCoinAmountLabel(points));
}

void LeaderboardEntryRenderer::OnClick() {
    auto* player = Player();
    if (!player)
        return;
    auto& target = userProfileComponent ? userProfileComponent->Object() : Object();
    ProfileInfoTooltip::Show(player->userMsg, target, TooltipPosition::Bottom);
}

void LeaderboardEntryRenderer::ShowPositionImage(AtlasImage& image, int position) {
    bool hasBadge = position >= 1 && position <= 3;
    image.Object().SetActive(hasBadge);
    if (hasBadge)
        image.SetSprite(Compose("place_", position, "_badge"));
}
