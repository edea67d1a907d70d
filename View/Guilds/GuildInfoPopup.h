#pragma once

#include "Engine/Lists/Spool.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// A team: what it is like and who is in it. Here it is joined, left and changed.
class GuildInfoPopup : public Popup {
public:
    Ref<AtlasImage> emblem, guildActivityStatusImage;
    Ref<Label> nameLabel, description, capacityLabel, trophyLabel, requiredLevelLabel, teamTypeLabel, guildActivityLabel;
    Ref<CanvasGroup> headerCanvasGroup;
    Ref<SceneObject> mainContentHolder, loadingCircle;
    Ref<SceneObject> ownGuildActionsHolder, btnJoinHolder;
    Ref<ButtonAl> btnLeaveGuild, btnEdit, btnJoinGuild;
    Ref<Spool> membersList;

    static Ref<GuildInfoPopup> Show(std::shared_ptr<GuildInfo> guildInfo);  // takes the place of one that shows the same team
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
    RunningRoutine _changing;  // joins or leaves, and then closes
};
