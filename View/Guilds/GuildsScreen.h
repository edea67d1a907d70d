#pragma once

#include "Engine/Templates/Template.h"
#include "View/Home/NavigationScreenView.h"

// The page of teams: locked, looking for a team, or in one.
class GuildsScreen : public NavigationScreenView {
public:
    TemplateRef guildChatView, guildPrepareView, unlockTeamScreen;
    Ref<SceneObject> viewHolder;

private:
    void OnStarted() override { Show(unlockTeamScreen); }
    void Show(const TemplateRef& view);
};
