#pragma once

#include "Engine/Lists/Spool.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// Shows a team and its members. Here a player joins or leaves the team, and the leader edits it.
class GuildInfoPopup : public Popup {
public:
    Ref<AtlasImage> emblem, guildActivityStatusImage;
    Ref<Label> nameLabel, description, capacityLabel, trophyLabel, requiredLevelLabel, teamTypeLabel, guildActivityLabel;
    Ref<CanvasGroup> headerCanvasGroup;
    Ref<SceneObject> mainContentHolder, loadingCircle;
    Ref<SceneObject> ownGuildActionsHolder, btnJoinHolder;
    Ref<ButtonAl> btnLeaveGuild, btnEdit, btnJoinGuild;
    Ref<Spool> membersList;

    static Ref<GuildInfoPopup> Show(std::shared_ptr<GuildInfo> guildInfo);  // replaces an open popup of the same team
    const std::shared_ptr<GuildInfo>& MyGuildInfo() const { return _guildInfo; }

private:
    bool HasContent() const override { return _guildInfo != nullptr; }
    void OnStart() override;
    void OnUpdate() override;
    Routine ShowInternal();
    Routine Fetch();
    void AnimateList();
    void SlideIn(SceneObject& part, float delay);
    void UpdateTeamHeader();
    void UpdateGuildActivity();
    void UpdateActions();
    void UpdateList();

    void OnJoinClick();
    Routine WaitToJoinFlow();
    void OnBtnLeaveClicked();
    void OnLeaveTeamAnswer(bool answer);
    Routine Leave();
    void OnBtnEditClicked();
    void OnGuildEdited();
    void OnMemberKicked();

    std::shared_ptr<GuildInfo> _guildInfo;
    RunningRoutine _changing;  // joins or leaves the team, then closes the popup
};
