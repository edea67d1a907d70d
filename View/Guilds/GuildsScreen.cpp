#include "View/Guilds/GuildsScreen.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(GuildsScreen, NavigationScreenView, guildChatView, guildPrepareView, unlockTeamScreen, viewHolder)

void GuildsScreen::Show(const TemplateRef& view) {
    viewHolder->DestroyChildren();
    SceneObject::FromTemplate(view, viewHolder);
}
