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
    void OnDisabled() override { SetIsInSight(false); }
    void SetIsInSight(bool isInSight);
    void Show(const TemplateRef& view);

    bool _isInSight = false;
};
