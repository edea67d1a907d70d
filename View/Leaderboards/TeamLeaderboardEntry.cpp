#include "View/Leaderboards/TeamLeaderboardEntry.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

COMPONENT(TeamLeaderboardEntry, SpoolRenderer, mineGuild, positionLabel, guildName, positionImage, logoImage, capacityLabel, scoreLabel,
          capacityBg)

void TeamLeaderboardEntry::OnDataChanged() {
    if (auto* guild = DataAs<const GuildInfo*>())
        UpdateGuildInfo(**guild);
}

void TeamLeaderboardEntry::UpdateGuildInfo(const GuildInfo& guild) {
    guildName->SetText(guild.name);
    logoImage->SetSprite(guild.logo);
    if (capacityLabel)
        capacityLabel->SetText(Compose(guild.capacity, "/", guild.maxCapacity));
    if (capacityBg)
        capacityBg->colour = {};
    if (scoreLabel)
        scoreLabel->SetText(ShopUtil::GetCoinAmountLabel(guild.trophies));
    auto* mine = User::Own ? User::Own->GetProperGuild() : nullptr;
    mineGuild->SetActive(mine && mine->id == guild.id);
    positionLabel->SetText(std::to_string(Index + 1));
    UpdatePositionImage(*positionImage, Index + 1);
}

void TeamLeaderboardEntry::UpdatePositionImage(AtlasImage& image, int position) {
    LeaderboardEntryRenderer::ShowPositionImage(image, position);
}
