/*
 * Switches between three tabs by showing one view and hiding the others, and turns the models'
 * events about joining into messages. No field stores the open tab: the active state of the views
 * tells which one it is.
 */
#include "View/Guilds/GuildPrepareView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Features/Guilds/PendingJoinGuildModel.h"
#include "View/Common/Toast.h"
#include "View/StartUp/SavingNotice.h"

COMPONENT(GuildPrepareView, Component, joinTab, searchTab, createTab, joinGuildTabView, searchGuildTabView, createGuildTabView,
          OnJoinTabClicked, OnSearchTabClicked, OnCreateGuildTabClicked)

void GuildPrepareView::OnCreated() {
    auto& requests = PendingJoinGuildModel::Instance();
    requests.OnPrivateJoinRequestSent.Subscribe(*this, [] { Toast::ShowTerm("Guilds/pending_join_request_toast"); });
    GuildsModel::Instance().FailedToJoinGuild.Subscribe(*this, [] { Toast::ShowTerm("Guilds/failed_to_join_guild_toast"); });
    GuildsModel::Instance().OnEntryUnanswered.Subscribe(*this, &SavingNotice::ExplainUnsentRequest);
    OnJoinTabClicked();
}

void GuildPrepareView::Select(const Ref<TabButton>& tab, const Ref<SceneObject>& view) {
    if (view->IsActiveSelf())
        return;

    // Clearing everything first means that the previous tab needn't be known. In the reverse
    // order, the chosen view would be hidden again.
    DeselectAllTabs();
    tab->Select();
    view->SetActive(true);
}

void GuildPrepareView::DeselectAllTabs() {
    for (auto& tab : {joinTab, searchTab, createTab})
        tab->Deselect();
    // Deactivates the views without destroying them, so their input survives.
    for (auto& view : {joinGuildTabView, searchGuildTabView, createGuildTabView})
        view->SetActive(false);
}
