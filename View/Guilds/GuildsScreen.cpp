#include "View/Guilds/GuildsScreen.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "View/Home/MainScreenController.h"

COMPONENT(GuildsScreen, NavigationScreenView, guildChatView, guildPrepareView, unlockTeamScreen, viewHolder)

// Shows the chat of the player's team. Without a team, shows the tabs for finding one, or first how to unlock the teams.
void GuildsScreen::OnStarted() {
    auto& guilds = GuildsModel::Instance();
    auto showChat = [this] { Show(guildChatView); };
    guilds.OnGuildCreated.Subscribe(*this, showChat);
    guilds.OnGuildJoined.Subscribe(*this, showChat);
    auto showTabs = [this] { Show(guildPrepareView); };
    guilds.OnLeaveGuild.Subscribe(*this, showTabs);
    guilds.OnGuildUnlocked.Subscribe(*this, showTabs);

    // `false` accepts saved games that are older than the tutorial.
    bool areTeamsUnlocked = TutorialModel::Instance().IsTutorialFinished(TutorialStep::TeamIntroduction, /*checkInFinished=*/false);
    if (guilds.MyGuild())
        Show(guildChatView);
    else
        Show(areTeamsUnlocked ? guildPrepareView : unlockTeamScreen);
}

void GuildsScreen::OnUpdate() { SetIsVisible(MainScreenController::Instance->SelectedScreen() == this); }

// Tells the model whether the player sees the page. Messages that arrive during that time don't count as unread.
void GuildsScreen::SetIsVisible(bool isVisible) {
    if (_isVisible == isVisible)
        return;
    _isVisible = isVisible;
    GuildsModel::Instance().SetIsVisible(isVisible);
}

void GuildsScreen::Show(const TemplateRef& view) {
    viewHolder->DestroyChildren();
    SceneObject::FromTemplate(view, viewHolder);
}
