#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Routines/Routine.h"
#include "View/Level/LevelPart.h"

// Somebody who keeps the player company while there are cards on the table.
class LevelCharacterAnimationController : public LevelPart {
public:
    Ref<ClipPlayer> animator;
    std::string idleState = "idle";
    Ref<SceneObject> streakCoinBox;     // only where a streak pays coins
    bool makesRoomForNextStreak = false;  // stands where the second streak's bar will be

    void Initialize(LevelViewController& level) override;

private:
    Routine Idle(Ref<LevelViewController> level);
};
