#include "View/Level/Mechanics/CuttingBoard/CuttingBoardHammerViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(CuttingBoardHammerViewRenderer, Component, hammerImage)

// The mallet swings, strikes the board and swings back. Each sprite shows it at another angle.
Routine CuttingBoardHammerViewRenderer::Work() {
    constexpr double SecondsPerSprite = 0.035;
    co_await Seconds(0.1);
    hammerImage->SetSprite("hammer_2");
    co_await Seconds(SecondsPerSprite);
    hammerImage->SetSprite("hammer_3");
    co_await Seconds(0.1);

    AudioManager::Instance().PlaySfx("Level/cutting_hammer_pop");
    co_await Seconds(SecondsPerSprite);
    hammerImage->SetSprite("hammer_2");
    co_await Seconds(SecondsPerSprite);
    hammerImage->SetSprite("hammer_1");
    co_await Seconds(0.1);
}
