#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Generator/GeneratorAction.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Generator/GeneratorCardEffectView.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
constexpr float Flight = 0.5f, Interval = 0.25f;

Ref<GeneratorCardEffectView> FindMaker(const GeneratorCardEffect& effect, LevelViewController& level) {
    auto card = level.GetCardViewRenderer(effect.MyCard->Id);
    auto view = card ? card->GetEffectView(effect.EffectType()) : Ref<BaseCardEffectView>();
    return view ? view->Object().Find<GeneratorCardEffectView>() : Ref<GeneratorCardEffectView>();
}

void FlyTo(const Card& card, Ref<SceneObject> thrown, float delay, LevelViewController& level) {
    auto target = level.GetCardViewRenderer(card.Id);
    if (!target)
        return;
    TweenExtensions::DoDynamicJump(thrown, thrown->Position(), Ref<SceneObject>(target->Object()), 60, 1, Flight).Delay(delay);
    Tween::Scale(thrown, thrown->LocalScale() * 2, 0.25f).Delay(delay);
}

void Land(const AcquiredEffect& acquired, const TemplateRef& burst, LevelViewController& level) {
    AudioManager::Instance().PlaySfx("Level/ice_generator_end");
    if (auto card = level.GetCardViewRenderer(acquired.MyCard.Id))
        level.PlayBurst(burst, *card, {0.5f, 0.5f});
    if (auto effect = AcquiredEffectView::Show(acquired, level)) {
        effect->Object().SetLocalScale(0);
        Tween::Scale(effect->Object(), 1, 0.2f);
    }
}
}  // namespace

// One after the other jumps onto its card, and only there becomes ice or jelly.
static Routine ShowThrow(GeneratorAction& move, LevelViewController& level) {
    auto maker = move.HasThrown() ? FindMaker(move.Generator, level) : Ref<GeneratorCardEffectView>();
    std::vector<Ref<SceneObject>> thrown;
    Finally gone([&thrown] {
        for (auto& thing : thrown)
            if (thing)
                thing->Destroy();
    });
    TemplateRef burst;
    if (maker && move.AcquiredEffects.empty()) {
        maker->ShowNothingThrown();
        co_await Seconds(0.3);
    } else if (maker) {
        AudioManager::Instance().PlaySfx("Level/ice_generator_start");
        burst = maker->landingVfx;
        thrown = maker->Throw(move.AcquiredEffects.size(), level.popHolder);
        for (size_t i = 0; i < thrown.size(); ++i)
            FlyTo(move.AcquiredEffects[i].MyCard, thrown[i], Interval * static_cast<float>(i), level);
        co_await Seconds(Flight);
    }
    for (size_t i = 0; i < move.AcquiredEffects.size() && !move.IsTakenBack; ++i) {
        if (i < thrown.size())
            thrown[i]->Destroy();
        Land(move.AcquiredEffects[i], burst, level);
        co_await Seconds(Interval);
    }
}
MOVE_VIEW(GeneratorAction, ShowThrow)

static Routine ShowThrowReturn(GeneratorUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredEffects)
        AcquiredEffectView::TakeBack(acquired, level);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(GeneratorUndoAction, ShowThrowReturn)
