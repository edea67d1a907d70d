/*
 * Draws a row for a team from the GuildInfo that its data points to, and opens a tooltip about
 * that team on a tap. The place comes from the row's Index, not from the team.
 */
#include "View/Leaderboards/TeamLeaderboardEntry.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Guilds/GuildInfoTooltip.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

COMPONENT(TeamLeaderboardEntry, SpoolRenderer, mineGuild, positionLabel, guildName, positionImage, logoImage, capacityLabel, scoreLabel,
          capacityBg, OnClick)

void TeamLeaderboardEntry::OnDataChanged() {
    // DataAs() returns a pointer to the stored pointer, hence the two dereferences.
    if (auto* guild = DataAs<const GuildInfo*>())
        UpdateGuildInfo(**guild);
}

// Shows a team with its place and points, and marks the player's own team.
void TeamLeaderboardEntry::UpdateGuildInfo(const GuildInfo& guild) {
    guildName->SetText(guild.name);
    logoImage->SetSprite(VisualSettings::Instance().GetGuildEmblem(guild.logo));
    if (capacityLabel)
        capacityLabel->SetText(Compose(guild.capacity, "/", guild.maxCapacity));
    if (capacityBg)
        capacityBg->colour = {};  // white, which doesn't tint the sprite
    if (scoreLabel)
        scoreLabel->SetText(ShopUtil::GetCoinAmountLabel(guild.trophies));

    // Compares ids, because the row's GuildInfo can be a different object from the user's own.
    // Without a user or a team, no row is marked.
    auto* myGuild = User::Own ? User::Own->GetProperGuild() : nullptr;
    mineGuild->SetActive(myGuild && myGuild->id == guild.id);
    positionLabel->SetText(std::to_string(Index + 1));
    UpdatePositionImage(*positionImage, Index + 1);
}

void TeamLeaderboardEntry::UpdatePositionImage(AtlasImage& image, int position) {
    LeaderboardEntryRenderer::ShowPositionImage(image, position);
}

void TeamLeaderboardEntry::OnClick() {
    auto* guild = DataAs<const GuildInfo*>();
    if (!guild)
        return;
    // Gives the tooltip its own copy, so that it doesn't depend on the list's data staying alive.
    GuildInfoTooltip::Show(std::make_shared<GuildInfo>(**guild), logoImage->Object(), TooltipPosition::Bottom);
}
