#include "GameMechanics/Mechanics/Bush/BushCardAction.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Bush/BushViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// A card that lay on the bush was played: the bush shakes and throws ivy from there onto other cards. After its last card, the bush
// disappears by itself (UpdateView), and the cards below it turn face up. If PlayedCard is null, the move only removes the bush, without
// ivy.
static Routine ShowIvy(BushCardAction& move, LevelViewController& level) {
    auto bush = level.FindView<BushViewRenderer>(move.Bush);
    bool hasReacted = move.PlayedCard || move.HasLeft();
    if (bush && hasReacted)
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

    bool hasBushLeft = move.HasLeft();
    if (hasBushLeft && !move.IsUndone)
        co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardAction, ShowIvy)

// Removes the thrown ivy. If the bush comes back, too, it covers its cards again.
static Routine ShowIvyReturn(BushCardUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::ShowUndo(acquired, level);
    auto& cardsBelowBush = move.Step.BlockingCards;
    level.levelTableViewController->TurnCardsFaceDown(cardsBelowBush);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(BushCardUndoAction, ShowIvyReturn)
