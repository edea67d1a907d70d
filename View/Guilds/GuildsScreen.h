#pragma once

#include "Engine/Templates/Template.h"
#include "View/Home/NavigationScreenView.h"

// The page of the teams: UnlockTeamScreen, then GuildPrepareView while the player has no team, and GuildChatView in a team.
class GuildsScreen : public NavigationScreenView {
public:
    TemplateRef guildChatView, guildPrepareView, unlockTeamScreen;
    Ref<SceneObject> viewHolder;

private:
    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override { SetIsVisible(false); }
    void SetIsVisible(bool isVisible);
    void Show(const TemplateRef& view);

    bool _isVisible = false;
};
