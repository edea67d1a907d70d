#include "View/Level/Effects/AcquiredEffectView.h"

#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"

namespace {
constexpr float FlightSeconds = 0.5f;

// Shows the effect on the card, and removes the view of any other effect of this type. If `effect` is null, only removes that view.
Ref<BaseCardEffectView> ReplaceEffectView(BaseCardEffect* effect, CardEffectType type, LevelViewController& level, const Card& owner) {
    auto card = level.GetCardViewRenderer(owner.Id);
    if (!card)
        return {};
    auto currentView = card->GetEffectView(type);
    if (currentView && currentView->CardEffect == effect)
        return currentView;

    if (currentView)
        card->FinishEffect(type);
    if (effect)
        card->AddEffect(*effect);
    return card->GetEffectView(type);
}

// Throws an object, for example a lump of ice, onto a card. The object grows to twice its size.
void FlyTo(const Card& card, Ref<SceneObject> thrownObject, float height, float delay, LevelViewController& level) {
    auto view = level.GetCardViewRenderer(card.Id);
    if (!view)
        return;
    auto target = Ref<SceneObject>(view->Object());
    TweenExtensions::DoDynamicJump(thrownObject, thrownObject->Position(), target, height, 1, FlightSeconds).Delay(delay);
    Tween::Scale(thrownObject, thrownObject->LocalScale() * 2, 0.25f).Delay(delay);
}

void ShowLandedEffect(const AcquiredEffect& acquired, const TemplateRef& burst, LevelViewController& level) {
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
    return ReplaceEffectView(&effect, effect.EffectType(), level, *effect.MyCard);
}

// Objects fly onto cards, for example lumps of ice. Where an object lands, it is replaced by the effect that the card has got. If there are
// fewer objects than effects, the other effects just appear.
Routine AcquiredEffectView::AnimateThrownObjects(BaseUserAction& move, List<AcquiredEffect> newEffects,
                                                 std::vector<Ref<SceneObject>> objects, TemplateRef burst, LevelViewController& level,
                                                 ThrowStyle style) {
    Finally destroyObjects([&objects] {
        for (auto& object : objects)
            if (object)
                object->Destroy();
    });

    for (size_t i = 0; i < objects.size(); ++i) {
        float delay = style.interval * static_cast<float>(i);
        FlyTo(newEffects[i].MyCard, objects[i], style.height, delay, level);
    }
    if (!objects.empty())
        co_await Seconds(FlightSeconds);

    for (size_t i = 0; i < newEffects.size() && !move.IsUndone; ++i) {
        bool hasObject = i < objects.size();
        if (hasObject)
            objects[i]->Destroy();
        if (!style.landingSfx.empty())
            AudioManager::Instance().PlaySfx(style.landingSfx);
        ShowLandedEffect(newEffects[i], burst, level);
        co_await Seconds(style.interval);
    }
}

// The card gets back the effect that it had before, or none.
void AcquiredEffectView::ShowUndo(const AcquiredEffect& acquired, LevelViewController& level) {
    ReplaceEffectView(acquired.OldEffect, acquired.NewEffect->EffectType(), level, acquired.MyCard);
}
