#include "View/Guilds/JoinGuildTabView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildRecommendedModel.h"
#include "Features/Guilds/PendingJoinGuildModel.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "View/Guilds/GuildInfoPopup.h"

#include <algorithm>

COMPONENT(JoinGuildInfoRenderer, SpoolRenderer, guildName, capacityLabel, logoImage, btnAction, OnClick)
COMPONENT(GuildsTabView, Component, guildsList, loadingCircle, nothing)
COMPONENT(JoinGuildTabView, GuildsTabView)

// ---- Row

// Shows a team that the player can join. If the player has asked to join it and has no answer yet, the button is disabled and says so.
void JoinGuildInfoRenderer::OnDataChanged() {
    auto& guild = **DataAs<std::shared_ptr<GuildInfo>>();
    guildName->SetText(guild.name);
    capacityLabel->SetText(Compose(guild.capacity, "/", guild.maxCapacity));
    logoImage->SetSprite(VisualSettings::Instance().GetGuildEmblem(guild.logo));

    bool isRequestPending = PendingJoinGuildModel::Instance().IsPendingRequest(guild.id);
    btnAction->interactable = !isRequestPending;
    btnAction->backgroundImage->SetSprite(isRequestPending ? "btn_default_disabled" : "btn_default_light_blue");
    btnAction->Title->SetTerm(isRequestPending ? "Guilds/guild_renderer_pending_btn" : "Guilds/guild_renderer_view_btn");
    btnAction->Title->backing = Colour::Of(isRequestPending ? "#2B2142" : "#27497A");
}

void JoinGuildInfoRenderer::OnClick() { GuildInfoPopup::Show(*DataAs<std::shared_ptr<GuildInfo>>()); }

// ---- Lists

void GuildsTabView::OnCreated() {
    loadingCircle->SetActive(false);

    auto refreshRows = [this] { guildsList->RefreshVisible(); };
    PendingJoinGuildModel::Instance().OnPrivateJoinRequestSent.Subscribe(*this, refreshRows);
    PendingJoinGuildModel::Instance().OnRequestUpdated.Subscribe(*this, refreshRows);
    GuildRecommendedModel::Instance().OnFullGuildInfoFetched.Subscribe(*this, refreshRows);
}

void GuildsTabView::ShowGuilds(const std::vector<std::shared_ptr<GuildInfo>>& guilds) {
    guildsList->SetItems(std::vector<std::any>(guilds.begin(), guilds.end()));
    guildsList->SetOffset(0);
    nothing->SetActive(guilds.empty());
}

// Runs each time the tab is opened. The model caches the teams for a while, and as long as they stay the same, the list keeps its position.
// If there are no teams, perhaps only because there is no network, asks the model again after longer and longer pauses.
Routine JoinGuildTabView::Initialize() {
    constexpr float MaxPause = 300;
    float pause = 5;
    loadingCircle->SetActive(guildsList->Items().empty());
    Finally hideLoadingCircle([this] {
        if (loadingCircle)
            loadingCircle->SetActive(false);
    });

    auto guilds = co_await GuildRecommendedModel::Instance().GetRecommendedGuilds();
    while (guilds.empty() && guildsList->Items().empty()) {
        loadingCircle->SetActive(false);
        nothing->SetActive(true);
        co_await Seconds(pause);
        pause = std::min(2 * pause, MaxPause);
        guilds = co_await GuildRecommendedModel::Instance().GetRecommendedGuilds();
    }
    if (guilds.empty() || guilds == _guilds)
        co_return;

    _guilds = std::move(guilds);
    ShowGuilds(_guilds);
}
