#include "GameMechanics/Mechanics/Bush/BushCardAction.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Bush/BushViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// The bush throws ivy onto other cards. The ivy starts where the played card lay.
static Routine ShowIvy(BushCardAction& move, LevelViewController& level) {
    if (auto bush = level.FindView<BushViewRenderer>(move.Bush); bush && move.HasUndo())
        bush->Shake();
    std::vector<Ref<SceneObject>> thrown;
    for (size_t i = 0; i < move.AcquiredEffects.size(); ++i) {
        auto ivy = SceneObject::FromTemplate("UI/Level/CardEffects/ThrownIvy", level.levelTableViewController->myTransform);
        ivy->SetLocalPosition(move.PlayedCard->GetPosition());
        ivy->SetParent(level.popHolder);
        thrown.push_back(ivy);
    }
    co_await AcquiredEffectView::ShowThrown(move, move.AcquiredEffects, std::move(thrown), TemplateRef{"Vfx/IvyBurst"}, level,
                                            {160, 0, ""});
    if (move.HasLeft() && !move.IsTakenBack)
        co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardAction, ShowIvy)

static Routine ShowIvyReturn(BushCardUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::TakeBack(acquired, level);
    level.levelTableViewController->TurnDown(move.Step.BlockingCards);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardUndoAction, ShowIvyReturn)
