#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"

// A team's row in a leaderboard. Its data is a `const GuildInfo*`.
class TeamLeaderboardEntry : public SpoolRenderer {
public:
    Ref<SceneObject> mineGuild;  // marks the row of the player's team
    Ref<Label> positionLabel, guildName;
    Ref<AtlasImage> positionImage, logoImage;

    // These may be empty:
    Ref<Label> capacityLabel, scoreLabel;
    Ref<AtlasImage> capacityBg;

protected:
    void OnDataChanged() override;
    void UpdateGuildInfo(const GuildInfo& guild);
    virtual void UpdatePositionImage(AtlasImage& image, int position);
    virtual void OnClick();
};
