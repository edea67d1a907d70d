#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Routines/Routine.h"
#include "View/Level/LevelPart.h"

// A character beside the table. Repeats its idle animation as long as there are cards on the table.
class LevelCharacterAnimationController : public LevelPart {
public:
    Ref<ClipPlayer> animator;
    std::string idleState = "idle";
    Ref<SceneObject> streakCoinBox;  // active only if this level pays coins for a streak of played cards
    bool makesRoomForNextStreak = false;  // hide this character in levels with a second streak bar, which needs the space

    void Initialize(LevelViewController& level) override;

private:
    Routine Idle(Ref<LevelViewController> level);
};
