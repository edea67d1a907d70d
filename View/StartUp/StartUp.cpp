#include "View/StartUp/StartUp.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(StartUp, Component, title)

void StartUp::OnStarted() {
    title->play.Subscribe(*this, [] { World::Get().LoadScene("LevelScene"); });
    StartRoutine(GetReady());
}

Routine StartUp::GetReady() {
    AudioManager::Instance().PlayMusic("main_screen_music");
    title->ShowProgress(1);
    co_await Seconds(0.3);
    title->ShowPlayButton();
}
