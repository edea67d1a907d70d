#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Routines/Routine.h"
#include "View/Level/LevelPart.h"

// Somebody who keeps the player company while there are cards on the table.
class LevelCharacterAnimationController : public LevelPart {
public:
    Ref<ClipPlayer> animator;
    std::string idleState = "idle";

    void Initialize(LevelViewController& level) override { StartRoutine(Idle(level)); }

private:
    Routine Idle(Ref<LevelViewController> level);
};
