#include "View/Guilds/GuildsScreen.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "View/Home/MainScreenController.h"

COMPONENT(GuildsScreen, NavigationScreenView, guildChatView, guildPrepareView, unlockTeamScreen, viewHolder)

void GuildsScreen::OnStarted() {
    auto& guilds = GuildsModel::Instance();
    for (auto* entered : {&guilds.OnGuildCreated, &guilds.OnGuildJoined})
        entered->Subscribe(*this, [this] { Show(guildChatView); });
    for (auto* left : {&guilds.OnLeaveGuild, &guilds.OnGuildUnlocked})
        left->Subscribe(*this, [this] { Show(guildPrepareView); });

    if (guilds.MyGuild())
        Show(guildChatView);
    else
        Show(TutorialModel::Instance().IsTutorialFinished(TutorialStep::TeamIntroduction, false) ? guildPrepareView : unlockTeamScreen);
}

void GuildsScreen::OnUpdate() { SetIsInSight(MainScreenController::Instance->SelectedScreen() == this); }

// Tells the model whether the player sees the page. Messages that arrive during that time don't count as unread.
void GuildsScreen::SetIsInSight(bool isInSight) {
    if (std::exchange(_isInSight, isInSight) != isInSight)
        GuildsModel::Instance().SetIsInSight(isInSight);
}

void GuildsScreen::Show(const TemplateRef& view) {
    viewHolder->DestroyChildren();
    SceneObject::FromTemplate(view, viewHolder);
}
