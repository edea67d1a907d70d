#include "View/Guilds/GuildsScreen.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "View/Home/MainScreenController.h"

COMPONENT(GuildsScreen, NavigationScreenView, guildChatView, guildPrepareView, unlockTeamScreen, viewHolder)

void GuildsScreen::OnStarted() {
    auto& guilds = GuildsModel::Instance();
    auto showChat = [this] { Show(guildChatView); };
    guilds.OnGuildCreated.Subscribe(*this, showChat);
    guilds.OnGuildJoined.Subscribe(*this, showChat);
    auto showTabs = [this] { Show(guildPrepareView); };
    guilds.OnLeaveGuild.Subscribe(*this, showTabs);
    guilds.OnGuildUnlocked.Subscribe(*this, showTabs);

    bool areTeamsUnlocked = TutorialModel::Instance().IsTutorialFinished(TutorialStep::TeamIntroduction, false);
    if (guilds.MyGuild())
        Show(guildChatView);
    else
        Show(areTeamsUnlocked ? guildPrepareView : unlockTeamScreen);
}

void GuildsScreen::OnUpdate() { SetIsInSight(MainScreenController::Instance->SelectedScreen() == this); }

// Tells the model whether the player sees the page. Messages that arrive during that time don't count as unread.
void GuildsScreen::SetIsInSight(bool isInSight) {
    if (_isInSight == isInSight)
        return;
    _isInSight = isInSight;
    GuildsModel::Instance().SetIsInSight(isInSight);
}

void GuildsScreen::Show(const TemplateRef& view) {
    viewHolder->DestroyChildren();
    SceneObject::FromTemplate(view, viewHolder);
}
