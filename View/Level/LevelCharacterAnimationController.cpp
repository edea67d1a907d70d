#include "View/Level/LevelCharacterAnimationController.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/LevelViewController.h"

COMPONENT(LevelCharacterAnimationController, LevelPart, animator, idleState)

Routine LevelCharacterAnimationController::Idle(Ref<LevelViewController> level) {
    co_await Until([level] { return level->AnimationIntroFinished; });
    while (!level->SolitaireEngine().TableController.GetTableCards().empty()) {
        animator->Play(idleState);
        co_await Seconds(animator->Length(idleState));
    }
}
