#pragma once

#include "Engine/Clips/Clip.h"
#include "Engine/Routines/Routine.h"

// Somebody who keeps the player company while there are cards on the table.
class LevelCharacterAnimationController : public Component {
public:
    Ref<ClipPlayer> animator;
    std::string idleState = "idle";

private:
    void OnStarted() override { StartRoutine(Idle()); }
    Routine Idle();
};
