#include "View/Level/Mechanics/CardDealer/CardDealerEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Cards/Card.h"

COMPONENT(CardDealerEffectView, BaseCardEffectView, frameImage, toasterView)

// Adds the areas in which the toaster will put its cards. The table is scaled so that they fit on the screen.
void CardDealerEffectView::ExpandBounds(Rect& seen) const {
    auto& options = CardEffect->MyCard->SettingsInfo.CardDealerOptions;
    if (!options)
        return;
    for (auto& area : options->spawnRects) {
        Vector2 centre{area.x, area.y};
        Vector2 halfSize = (Vector2{area.width, area.height} + CardUtil::RegularCardSize) * 0.5f;
        seen = TableViewRenderer::Around(seen, {centre - halfSize, centre + halfSize});
    }
}

void CardDealerEffectView::UpdateView() { Show(CardEffect->IsActive() && CardEffect->MyCard->InTable()); }

// When the toaster leaves its card, it is hidden at once, because the view of the move (ShowDeal) shows a second toaster in its place. Only
// the napkin (frameImage) fades out.
void CardDealerEffectView::Show(bool isThere) {
    auto toaster = Ref<SceneObject>(toasterView->Object());
    bool isFirstUpdate = _isFirstUpdate;
    _isFirstUpdate = false;
    if (!isFirstUpdate && isThere == toaster->IsActiveSelf())
        return;

    toaster->SetActive(isThere);
    Tween::KillAll(*frameImage);
    if (isFirstUpdate || isThere)
        frameImage->SetAlpha(isThere ? 1 : 0);
    else
        TweenExtensions::DOSafeFade(frameImage, 0, 0.2f);
    if (!isFirstUpdate && isThere) {
        toaster->SetLocalScale(0);
        Tween::Scale(toaster, 1, 0.3f);
    }
}
