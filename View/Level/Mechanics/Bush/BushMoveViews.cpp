#include "GameMechanics/Mechanics/Bush/BushCardAction.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Bush/BushViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// The bush throws ivy onto other cards. The ivy starts where the played card lay.
static Routine ShowIvy(BushCardAction& move, LevelViewController& level) {
    auto bush = level.FindView<BushViewRenderer>(move.Bush);
    if (bush && move.HasUndo())
        bush->Shake();

    std::vector<Ref<SceneObject>> thrownIvy;
    for (size_t i = 0; i < move.AcquiredEffects.size(); ++i) {
        auto ivy = SceneObject::FromTemplate("UI/Level/CardEffects/ThrownIvy", level.levelTableViewController->myTransform);
        ivy->SetLocalPosition(move.PlayedCard->GetPosition());
        ivy->SetParent(level.popHolder);
        thrownIvy.push_back(ivy);
    }
    co_await AcquiredEffectView::AnimateThrownObjects(move, move.AcquiredEffects, std::move(thrownIvy), TemplateRef{"Vfx/IvyBurst"}, level,
                                                      {.height = 160, .interval = 0, .landingSfx = ""});

    if (move.HasLeft() && !move.IsUndone)
        co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardAction, ShowIvy)

static Routine ShowIvyReturn(BushCardUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::ShowUndo(acquired, level);
    level.levelTableViewController->TurnCardsFaceDown(move.Step.BlockingCards);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardUndoAction, ShowIvyReturn)
