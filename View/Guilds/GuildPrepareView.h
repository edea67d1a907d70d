#pragma once

#include "View/Common/TabButton.h"

// The page for players without a team, with three tabs: recommended teams, a search, and a form for creating a team. What the player has
// typed in a tab stays there while another tab is open.
class GuildPrepareView : public Component {
public:
    Ref<TabButton> joinTab, searchTab, createTab;
    Ref<SceneObject> joinGuildTabView, searchGuildTabView, createGuildTabView;

private:
    void OnCreated() override;
    void OnJoinTabClicked() { Select(joinTab, joinGuildTabView); }
    void OnSearchTabClicked() { Select(searchTab, searchGuildTabView); }
    void OnCreateGuildTabClicked() { Select(createTab, createGuildTabView); }
    void Select(const Ref<TabButton>& tab, const Ref<SceneObject>& view);
    void DeselectAllTabs();
};
