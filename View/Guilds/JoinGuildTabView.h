#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Common/ButtonAl.h"

// A row for a team, with a button that opens the team. Its data is a `std::shared_ptr<GuildInfo>`.
class JoinGuildInfoRenderer : public SpoolRenderer {
public:
    Ref<Label> guildName, capacityLabel;
    Ref<AtlasImage> logoImage;
    Ref<ButtonAl> btnAction;

private:
    void OnDataChanged() override;
    void OnClick();
};

// A list of teams. Its rows are updated when one of the player's requests to join is sent or answered.
class GuildsTabView : public Component {
public:
    Ref<Spool> guildsList;
    Ref<SceneObject> loadingCircle, nothing;  // `nothing` is the text for an empty list

protected:
    void OnCreated() override;
    void ShowGuilds(const std::vector<std::shared_ptr<GuildInfo>>& guilds);
};

// Lists the teams that the server recommends.
class JoinGuildTabView : public GuildsTabView {
private:
    void OnEnabled() override { StartRoutine(Initialize()); }
    Routine Initialize();

    std::vector<std::shared_ptr<GuildInfo>> _guilds;
};
