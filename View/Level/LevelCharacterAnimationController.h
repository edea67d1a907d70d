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
    // Only for a character that stands where undo, the wildcard and the second streak bar appear. It leaves when they need the space.
    Ref<SceneObject> undoButton;

    void Initialize(LevelViewController& level) override;

private:
    Routine Idle(Ref<LevelViewController> level);
    Routine LeaveWhenUndoAppears();
};
