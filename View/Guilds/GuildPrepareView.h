#pragma once

#include "View/Common/TabButton.h"

// For players without a team: one to join, a search, and a form to found one. A form keeps what was typed while another tab is
// looked at.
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
