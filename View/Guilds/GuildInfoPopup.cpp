#include "View/Guilds/GuildInfoPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Guilds/GuildRecommendedModel.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "View/Account/ChangeUsernamePopup.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Guilds/EditGuildPopup.h"
#include "View/Popup/AlertPopup.h"

#include <algorithm>

COMPONENT(GuildInfoPopup, Popup, emblem, guildActivityStatusImage, nameLabel, description, capacityLabel, trophyLabel, requiredLevelLabel,
          teamTypeLabel, guildActivityLabel, headerCanvasGroup, mainContentHolder, loadingCircle, ownGuildActionsHolder, btnJoinHolder,
          btnLeaveGuild, btnEdit, btnJoinGuild, membersList, OnJoinClick, OnBtnLeaveClicked, OnBtnEditClicked)

// Opens the popup with what is known about the team. Its members and latest numbers are loaded afterwards.
Ref<GuildInfoPopup> GuildInfoPopup::Show(std::shared_ptr<GuildInfo> guildInfo) {
    for (auto& openPopup : PopupManager::Instance().Object().FindAllInSubtree<GuildInfoPopup>())
        if (openPopup->_guildInfo->id == guildInfo->id)
            openPopup->Close();

    auto popup = FromTemplate<GuildInfoPopup>("UI/Popup/Guilds/GuildInfoPopup");
    popup->_guildInfo = std::move(guildInfo);
    return popup;
}

void GuildInfoPopup::OnStart() {
    auto& guilds = GuildsModel::Instance();
    guilds.MemberPromoted.Subscribe(*this, [this] { membersList->RefreshVisible(); });
    guilds.MemberKicked.Subscribe(*this, &GuildInfoPopup::OnMemberKicked);
    guilds.GuildEdited.Subscribe(*this, &GuildInfoPopup::OnGuildEdited);
    guilds.OnGuildCreated.Subscribe(*this, &GuildInfoPopup::UpdateActions);
    guilds.OnGuildJoined.Subscribe(*this, &GuildInfoPopup::UpdateActions);
    guilds.OnLeaveGuild.Subscribe(*this, &GuildInfoPopup::UpdateActions);
    StartRoutine(ShowInternal());  // loads the team and shows it
}

void GuildInfoPopup::OnUpdate() {
    for (auto& button : {btnJoinGuild, btnLeaveGuild})
        button->SetWaiting(GuildsModel::Instance().IsChangingGuild());
}

// ---- Contents

// Shows only the name of the team until the server has answered. Then the rest slides in from the right.
Routine GuildInfoPopup::ShowInternal() {
    nameLabel->SetText(_guildInfo->name);
    mainContentHolder->SetActive(false);
    co_await Fetch();

    mainContentHolder->SetActive(true);
    headerCanvasGroup->alpha = 0;  // until AnimateList()
    UpdateTeamHeader();
    co_await Seconds(0.1);  // until the layout has placed everything, because AnimateList() needs the final positions
    UpdateList();
    AnimateList();
}

// Loads the complete record of the team. Without an answer, the popup keeps the record that it was opened with.
Routine GuildInfoPopup::Fetch() {
    loadingCircle->SetActive(true);
    auto fullInfo = co_await GuildRecommendedModel::Instance().GetGuildFullInfo(_guildInfo);
    if (fullInfo)
        _guildInfo = std::move(fullInfo);
    else
        Toast::ShowNoAnswer(ToastPlace::Top);  // at the top, so that the toast doesn't cover the button
    loadingCircle->SetActive(false);
}

void GuildInfoPopup::UpdateTeamHeader() {
    auto& guild = *_guildInfo;
    emblem->SetSprite(VisualSettings::Instance().GetGuildEmblem(guild.logo));
    nameLabel->SetText(guild.name);
    description->SetText(guild.description);
    capacityLabel->SetText(Compose(guild.capacity, "/", guild.maxCapacity));
    trophyLabel->SetText(ShopUtil::GetCoinAmountLabel(guild.trophies));
    requiredLevelLabel->SetText(std::to_string(guild.requiredLevel));
    teamTypeLabel->SetTerm(Compose("Guilds/guild_type_", guild.IsPrivate() ? GuildType::Private : GuildType::Public));

    UpdateGuildActivity();
    UpdateActions();
}

void GuildInfoPopup::UpdateGuildActivity() {
    int32_t activity = _guildInfo->activity;
    bool isKnown = activity >= GuildActivityType::Low && activity <= GuildActivityType::High;
    if (!isKnown)
        activity = GuildActivityType::High;
    guildActivityLabel->SetTerm(Compose("Guilds/guild_activity_", activity));
    guildActivityStatusImage->SetSprite(VisualSettings::GetGuildActivityColor(activity));
}

// Shows the button for joining to players without a team. In the player's own team, shows the button for leaving it, and to its leader also
// the one for editing.
void GuildInfoPopup::UpdateActions() {
    if (_changing.IsRunning())
        return;  // the popup is about to close, so don't show new buttons for a moment

    auto& myGuild = GuildsModel::Instance().MyGuild();
    btnJoinHolder->SetActive(!myGuild);
    ownGuildActionsHolder->SetActive(myGuild && myGuild->id == _guildInfo->id);

    auto isMeAsLeader = [](auto& member) { return member.userMsg.IsMe() && member.IsLeader(); };
    auto& members = _guildInfo->members;
    bool canEdit = std::any_of(members.begin(), members.end(), isMeAsLeader);
    btnEdit->Object().SetActive(canEdit);
}

// Each row shares ownership of the whole team: a tooltip may still use a member when the popup already shows another record of the team.
void GuildInfoPopup::UpdateList() {
    std::vector<std::any> rows;
    for (auto& member : _guildInfo->members)
        rows.emplace_back(std::shared_ptr<GuildMemberInfo>(_guildInfo, &member));

    // Leave room below the last row, which would otherwise be behind the buttons.
    constexpr float MarginForJoinButton = 80, MarginForOwnActions = 24;
    membersList->endMargin = 0;
    if (btnJoinHolder->IsActiveSelf())
        membersList->endMargin = MarginForJoinButton;
    else if (ownGuildActionsHolder->IsActiveSelf())
        membersList->endMargin = MarginForOwnActions;
    membersList->SetItems(std::move(rows));
    membersList->SetOffset(0);
}

// Slides in the header and the visible rows of the members, one after the other.
void GuildInfoPopup::AnimateList() {
    headerCanvasGroup->alpha = 1;
    SlideIn(headerCanvasGroup->Object(), 0);

    float delay = 0;
    int index = 0;
    while (auto row = membersList->RowOf(index)) {
        delay += 0.05f;
        SlideIn(row->Object(), delay);
        ++index;
    }
}

void GuildInfoPopup::SlideIn(SceneObject& part, float delay) {
    auto endPosition = part.LocalPosition();
    part.SetLocalPosition(endPosition + Vector3{PopupWidth() * 1.5f, 0, 0});
    Tween::LocalMoveX(part, endPosition.x, 0.4f).Delay(delay).Ease(Ease::OutSine);
}

// The leader has edited the team. Copies only what can be edited, because the popup may know newer members and numbers than MyGuild().
void GuildInfoPopup::OnGuildEdited() {
    auto& myGuild = GuildsModel::Instance().MyGuild();
    bool isMyGuild = myGuild && myGuild->id == _guildInfo->id;
    if (isMyGuild) {
        _guildInfo->description = myGuild->description;
        _guildInfo->guildType = myGuild->guildType;
        _guildInfo->requiredLevel = myGuild->requiredLevel;
    }
    UpdateTeamHeader();
}

void GuildInfoPopup::OnMemberKicked() {
    StartRoutine([this]() -> Routine {
        co_await Fetch();
        UpdateTeamHeader();
        UpdateList();
    });
}

// ---- Joining

void GuildInfoPopup::OnJoinClick() {
    if (ProgressionModel::Instance().WonLevels() < _guildInfo->requiredLevel) {
        Toast::ShowTerm("Guilds/guild_required_level_not_met_toast");
        return;
    }
    if (!_changing.IsRunning())
        _changing = StartRoutine(WaitToJoinFlow());
}

// Joins the team. In a private team, this only asks its leaders. Before that, the player must have unlocked the teams, and have a name.
Routine GuildInfoPopup::WaitToJoinFlow() {
    auto& tutorials = TutorialModel::Instance();
    // `false` accepts saved games that are older than the tutorial.
    bool areTeamsUnlocked = tutorials.IsTutorialFinished(TutorialStep::TeamIntroduction, /*checkInFinished=*/false);
    if (!areTeamsUnlocked) {
        AlertPopup::Show(Words::Translate("Guilds/unlock_guild_alert_title"), Words::Translate("Guilds/unlock_guild_alert_description"), {},
                         Words::Translate("alert_button_ok"), {}, AlertType::Ok);
        co_return;
    }

    // The other members want to know who joins, so the player needs a name.
    bool hasChosenName = tutorials.IsTutorialFinished(TutorialStep::EditNameTutorial, /*checkInFinished=*/false);
    if (!hasChosenName)
        co_await UntilDestroyed(ChangeUsernamePopup::Show(/*isTutorial=*/true));  // can't be closed without a name

    co_await GuildsModel::Instance().JoinGuild(_guildInfo->id, _guildInfo->IsPrivate());
    Close();
}

// ---- Leaving and editing

void GuildInfoPopup::OnBtnLeaveClicked() {
    AlertPopup::Show(Words::Translate("Guilds/leave_guild_title"), Words::Translate("Guilds/leave_guild_message"),
                     {*this, &GuildInfoPopup::OnLeaveTeamAnswer});
}

void GuildInfoPopup::OnLeaveTeamAnswer(bool answer) {
    if (answer)
        _changing = StartRoutine(Leave());
}

Routine GuildInfoPopup::Leave() {
    co_await GuildsModel::Instance().LeaveGuild();
    Close();
}

void GuildInfoPopup::OnBtnEditClicked() { EditGuildPopup::Show(_guildInfo); }
