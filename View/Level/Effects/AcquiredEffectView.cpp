#include "View/Level/Effects/AcquiredEffectView.h"

#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"

namespace {
constexpr float Flight = 0.5f;

// Shows the effect on the card, and removes the view of any other effect of this type. If `effect` is null, only removes that view.
Ref<BaseCardEffectView> ShowInstead(BaseCardEffect* effect, CardEffectType type, LevelViewController& level, const Card& owner) {
    auto card = level.GetCardViewRenderer(owner.Id);
    if (!card)
        return {};
    auto shown = card->GetEffectView(type);
    if (shown && shown->CardEffect == effect)
        return shown;
    if (shown)
        card->FinishEffect(type);
    if (effect)
        card->AddEffect(*effect);
    return card->GetEffectView(type);
}

void FlyTo(const Card& card, Ref<SceneObject> thrown, float height, float delay, LevelViewController& level) {
    auto target = level.GetCardViewRenderer(card.Id);
    if (!target)
        return;
    TweenExtensions::DoDynamicJump(thrown, thrown->Position(), Ref<SceneObject>(target->Object()), height, 1, Flight).Delay(delay);
    Tween::Scale(thrown, thrown->LocalScale() * 2, 0.25f).Delay(delay);
}

void Land(const AcquiredEffect& acquired, const TemplateRef& burst, LevelViewController& level) {
    if (auto card = level.GetCardViewRenderer(acquired.MyCard.Id))
        level.PlayBurst(burst, *card, {0.5f, 0.5f});
    if (auto effect = AcquiredEffectView::Show(acquired, level)) {
        effect->Object().SetLocalScale(0);
        Tween::Scale(effect->Object(), 1, 0.2f);
    }
}
}  // namespace

// Shows the effect on the card that has it now. This may be another card than the one that got the effect, if a move has replaced that
// card. Returns an empty Ref if the card has got another effect of the same type meanwhile, which is visible instead.
Ref<BaseCardEffectView> AcquiredEffectView::Show(const AcquiredEffect& acquired, LevelViewController& level) {
    auto& effect = *acquired.NewEffect;
    if (effect.MyCard->GetEffect(effect.EffectType()) != &effect)
        return {};
    return ShowInstead(&effect, effect.EffectType(), level, *effect.MyCard);
}

Routine AcquiredEffectView::ShowThrown(BaseUserAction& move, List<AcquiredEffect> acquired, std::vector<Ref<SceneObject>> thrown,
                                       TemplateRef burst, LevelViewController& level, Way way) {
    Finally gone([&thrown] {
        for (auto& thing : thrown)
            if (thing)
                thing->Destroy();
    });
    for (size_t i = 0; i < thrown.size(); ++i)
        FlyTo(acquired[i].MyCard, thrown[i], way.height, way.interval * static_cast<float>(i), level);
    if (!thrown.empty())
        co_await Seconds(Flight);
    for (size_t i = 0; i < acquired.size() && !move.IsTakenBack; ++i) {
        if (i < thrown.size())
            thrown[i]->Destroy();
        if (!way.landingSfx.empty())
            AudioManager::Instance().PlaySfx(way.landingSfx);
        Land(acquired[i], burst, level);
        co_await Seconds(way.interval);
    }
}

void AcquiredEffectView::TakeBack(const AcquiredEffect& acquired, LevelViewController& level) {
    ShowInstead(acquired.OldEffect, acquired.NewEffect->EffectType(), level, acquired.MyCard);
}
