#include "View/Level/Mechanics/Box/PackedBoxCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Box/PackedBox.h"
#include "Settings/VisualSettings.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

COMPONENT(PackedBoxCardEffectView, CoverCardEffectView, boxCardEffectView, ribbonBow, ribbonImage, condition, redVfx, blackVfx)

static PackedBox& BoxOf(BaseCardEffect& effect) { return static_cast<PackedBox&>(effect); }

// The crate below the ribbon is the view of another effect, the box itself. It belongs to the same card.
void PackedBoxCardEffectView::OnAttached() {
    boxCardEffectView->CardViewRenderer = CardViewRenderer;
    boxCardEffectView->CardEffect = &BoxOf(*CardEffect).BoxCardEffect;
    UpdateCondition();
}

// Gives the ribbon the colour, and its bow the sign, of the cards that remove it.
void PackedBoxCardEffectView::UpdateCondition() {
    auto& filters = CardEffect->MySettings.CardFiltersList.CardFilters;
    if (filters.empty())
        return;

    auto& filter = filters.front();
    auto color = filter.IsSuitFilter() ? CardUtil::GetColor(filter.TargetSuit) : filter.TargetColor;
    _isRed = color != CardColor::Black;
    ribbonImage->SetSprite(_isRed ? "wrap_red" : "wrap_black");
    condition->SetSprite(VisualSettings::GetConditionImageName(filter));
}

// Shows the ribbon if the box is still packed. The crate below it looks closed then.
void PackedBoxCardEffectView::UpdateView() {
    bool isPacked = BoxOf(*CardEffect).IsPacked();
    Tween::KillAll(*this);
    ribbonBow->Object().SetActive(isPacked);
    ribbonBow->Object().SetLocalScale(1);
    ribbonBow->alpha = 1;
    boxCardEffectView->ShowPacked(isPacked);
}

// The player has used up a card to remove the ribbon. The ribbon flies off first. Then the box shows whether its lid is open.
void PackedBoxCardEffectView::OnPlay() {
    CardViewRenderer->ViewController->PlayBurst(_isRed ? redVfx : blackVfx, *CardViewRenderer, {0.5f, 0.5f});

    auto updateLid = [this] {
        if (!BoxOf(*CardEffect).IsPacked())  // otherwise an undo has just brought the ribbon back
            UpdateView();
    };
    auto animation = Tween::Sequence().On(*this);
    animation.Append(Tween::Scale(ribbonBow->Object(), 1.3f, 0.3f).Ease(Ease::OutQuad));
    animation.Join(TweenExtensions::DoGroupFade(ribbonBow, 0, 0.3f));
    animation.AppendInterval(0.1f);
    animation.OnComplete({*this, updateLid});
}

void PackedBoxCardEffectView::OnShownBooster() {
    if (!BoxOf(*CardEffect).IsPacked())
        boxCardEffectView->OnShownBooster();
}

void PackedBoxCardEffectView::OnHideBooster() {
    if (!BoxOf(*CardEffect).IsPacked())
        boxCardEffectView->OnHideBooster();
}

void PackedBoxCardEffectView::OnPropellerAttached() { boxCardEffectView->OnPropellerAttached(); }
