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

static Routine ShowThrow(GeneratorAction& move, LevelViewController& level) {
    auto generator = move.HasThrown() ? FindGeneratorView(move.Generator, level) : Ref<GeneratorCardEffectView>();
    std::vector<Ref<SceneObject>> thrownObjects;
    TemplateRef landingVfx;
    if (generator && move.AcquiredEffects.empty()) {
        generator->ShowNothingThrown();
        co_await Seconds(0.3);
    } else if (generator) {
        AudioManager::Instance().PlaySfx("Level/ice_generator_start");
        landingVfx = generator->landingVfx;
        thrownObjects = generator->Throw(move.AcquiredEffects.size(), level.popHolder);
    }

    co_await AcquiredEffectView::AnimateThrownObjects(move, move.AcquiredEffects, std::move(thrownObjects), landingVfx, level, {});
}
MOVE_VIEW(GeneratorAction, ShowThrow)

static Routine ShowThrowReturn(GeneratorUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::ShowUndo(acquired, level);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(GeneratorUndoAction, ShowThrowReturn)
