#include "View/Level/Effects/AcquiredEffectView.h"

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "View/Level/LevelViewController.h"

namespace {
// Whatever the card shows of that type gives way.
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
}  // namespace

// Meanwhile another card may have taken the place of the one that got it.
Ref<BaseCardEffectView> AcquiredEffectView::Show(const AcquiredEffect& acquired, LevelViewController& level) {
    return ShowInstead(acquired.NewEffect, acquired.NewEffect->EffectType(), level, *acquired.NewEffect->MyCard);
}

void AcquiredEffectView::TakeBack(const AcquiredEffect& acquired, LevelViewController& level) {
    ShowInstead(acquired.OldEffect, acquired.NewEffect->EffectType(), level, acquired.MyCard);
}
