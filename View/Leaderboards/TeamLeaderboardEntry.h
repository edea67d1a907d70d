#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"

// A team in a list that ranks teams. Its item is a `const GuildInfo*`.
class TeamLeaderboardEntry : public SpoolRenderer {
public:
    Ref<SceneObject> mineGuild;  // over the own team's row
    Ref<Label> positionLabel, guildName;
    Ref<AtlasImage> positionImage, logoImage;

    // Not every list has these.
    Ref<Label> capacityLabel, scoreLabel;
    Ref<AtlasImage> capacityBg;

protected:
    void OnDataChanged() override;
    void UpdateGuildInfo(const GuildInfo& guild);
    virtual void UpdatePositionImage(AtlasImage& image, int position);
    virtual void OnClick();
};
