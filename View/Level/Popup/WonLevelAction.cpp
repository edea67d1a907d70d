#include "View/Level/Popup/WonLevelAction.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(WonLevelAction, Component, logoAnimationView, OnTap)

Routine WonLevelAction::StartFlow() {
    Object().SetActive(true);
    return AnimateLogoFlow();
}

Routine WonLevelAction::AnimateLogoFlow() {
    auto& audio = AudioManager::Instance();
    audio.StopMusic();
    audio.PlaySfx("Level/won_jingle");
    audio.PlaySfx("Level/level_win_hit");
    co_await logoAnimationView->Animate();
    Object().SetActive(false);
}
