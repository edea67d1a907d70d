#include "GameMechanics/Mechanics/Generator/GeneratorAction.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Generator/GeneratorCardEffectView.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
Ref<GeneratorCardEffectView> FindGeneratorView(const GeneratorCardEffect& effect, LevelViewController& level) {
    auto card = level.GetCardViewRenderer(effect.MyCard->Id);
    auto view = card ? card->GetEffectView(effect.EffectType()) : Ref<BaseCardEffectView>();
    return view ? view->Object().Find<GeneratorCardEffectView>() : Ref<GeneratorCardEffectView>();
}
}  // namespace

// A generator on a card throws something onto other cards: a pail throws ice after some moves, a pan throws jelly when its card is played.
// Does nothing while a pail is still counting the moves.
static Routine ShowThrow(GeneratorAction& move, LevelViewController& level) {
    bool mustThrow = move.HasThrown();
    bool hasTargets = !move.AcquiredEffects.empty();  // false if no card can get the ice or jelly
    auto generator = mustThrow ? FindGeneratorView(move.Generator, level) : Ref<GeneratorCardEffectView>();
    std::vector<Ref<SceneObject>> thrownObjects;
    TemplateRef landingVfx;
    if (generator && !hasTargets) {
        generator->ShowNothingThrown();
        co_await Seconds(0.3);
    } else if (generator) {
        AudioManager::Instance().PlaySfx("Level/ice_generator_start");
        landingVfx = generator->landingVfx;
        thrownObjects = generator->Throw(move.AcquiredEffects.size(), level.popHolder);
    }

    // Without thrown objects, this only shows the new effects on the cards, if there are any.
    co_await AcquiredEffectView::AnimateThrownObjects(move, move.AcquiredEffects, std::move(thrownObjects), landingVfx, level, {});
}
MOVE_VIEW(GeneratorAction, ShowThrow)

static Routine ShowThrowReturn(GeneratorUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::ShowUndo(acquired, level);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(GeneratorUndoAction, ShowThrowReturn)
