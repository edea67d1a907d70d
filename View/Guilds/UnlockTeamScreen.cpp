#include "View/Guilds/UnlockTeamScreen.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Utility/Log.h"

COMPONENT(UnlockTeamScreen, Component, unlockParams, btnUnlockHolder, btnUnlock)

void UnlockTeamScreen::OnStarted() {
    btnUnlockHolder->SetActive(false);
    unlockParams->SetTerm("Guilds/locked");
    unlockParams->SetParameter("level", Compose(DynamicSettingsModel::Instance().DynamicSettings.guildUnlockLevel));
}
