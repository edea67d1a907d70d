#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Common/ButtonAl.h"

// A team that can be looked at, and joined there. Its item is a `std::shared_ptr<GuildInfo>`.
class JoinGuildInfoRenderer : public SpoolRenderer {
public:
    Ref<Label> guildName, capacityLabel;
    Ref<AtlasImage> logoImage;
    Ref<ButtonAl> btnAction;

private:
    void OnDataChanged() override;
    void OnClick();
};

// Teams to look at. Their rows follow what becomes of the player's requests.
class GuildsTabView : public Component {
public:
    Ref<Spool> guildsList;
    Ref<SceneObject> loadingCircle, nothing;  // what an empty list says

protected:
    void OnCreated() override;
    void ShowGuilds(const std::vector<std::shared_ptr<GuildInfo>>& guilds);
};

// Those that the server recommends.
class JoinGuildTabView : public GuildsTabView {
private:
    void OnEnabled() override { StartRoutine(Initialize()); }
    Routine Initialize();

    std::vector<std::shared_ptr<GuildInfo>> _guilds;
};
