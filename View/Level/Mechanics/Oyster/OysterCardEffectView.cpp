#include "View/Level/Mechanics/Oyster/OysterCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Oyster/OysterCardEffect.h"
#include "Settings/VisualSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(OysterCardEffectView, CoverCardEffectView, ivyImages, shellImage, conditionImage, ivyDestroyVfx)

// Shows on the lock which cards remove the ivy. Without a condition, every card does.
void OysterCardEffectView::OnAttached() {
    _isFirstUpdate = true;
    auto& filters = CardEffect->MySettings.CardFiltersList.CardFilters;
    conditionImage->Object().SetActive(!filters.empty());
    if (!filters.empty())
        conditionImage->SetSprite(VisualSettings::GetConditionImageName(filters.front()));
}

// Ivy (the Oyster effect) grows around the card with every move, one tendril after the other. When it is fully grown, a lock (shellImage)
// closes it, and a sign shows which cards remove the ivy. After the player has removed it, it grows again.
void OysterCardEffectView::UpdateView() {
    auto& ivy = static_cast<OysterCardEffect&>(*CardEffect);
    Object().SetActive(ivy.IsActive());
    if (!ivy.IsActive())
        return;

    float duration = _isFirstUpdate ? 0 : 0.4f;
    _isFirstUpdate = false;
    auto show = [&](Ref<AtlasImage> image, bool isShown) {
        float alpha = isShown ? 1 : 0;
        if (duration > 0)
            TweenExtensions::DOSafeFade(image, alpha, duration);
        else
            image->SetAlpha(alpha);
    };

    bool isLocked = ivy.IsPacked();
    float growth = isLocked ? 1 : 1 - static_cast<float>(ivy.CycleCounter()) / static_cast<float>(ivy.InitialCounter());
    for (size_t i = 0; i < ivyImages.size(); ++i) {
        float neededGrowth = (static_cast<float>(i) + 0.5f) / static_cast<float>(ivyImages.size());
        show(ivyImages[i], growth > neededGrowth);
    }
    show(shellImage, isLocked);
    show(conditionImage, isLocked);
}

void OysterCardEffectView::OnPlay() {
    UpdateView();
    CardViewRenderer->ViewController->PlayBurst(ivyDestroyVfx, *CardViewRenderer, {0.5f, 0.5f});
}
