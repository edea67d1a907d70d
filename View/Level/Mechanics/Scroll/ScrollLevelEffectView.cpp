#include "View/Level/Mechanics/Scroll/ScrollLevelEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"

COMPONENT(ScrollLevelFlagsContainerView, Component, flag)
COMPONENT(ScrollStartView, Component, animationOffset, animationDuration, scrollStartImage)
COMPONENT(ScrollLevelEffectView, LevelPart, banner, startObject, endObject, roomForFlag)

// Slides the flag into the screen from above, or out again.
void ScrollLevelFlagsContainerView::Show(bool isShown) {
    if (IgnoreUpdates || isShown == _shown)
        return;
    _shown = isShown;

    AudioManager::Instance().PlaySfx(isShown ? "Level/flags_reveal" : "Level/flags_reveal_reverse");
    Tween::KillAll(*flag);
    flag->SetActive(true);
    auto slide = Tween::LocalMoveY(flag, isShown ? 0 : _hiddenY, 0.5f).Ease(isShown ? Ease::OutBack : Ease::InBack);
    if (!isShown)
        slide.OnComplete({*this, [this] { flag->SetActive(false); }});
}

void ScrollStartView::OnEnabled() {
    scrollStartImage->SetLocalPosition({});
    Tween::LocalMoveY(scrollStartImage, animationOffset, animationDuration).Ease(Ease::Linear).Loop(-1);
}
void ScrollStartView::OnDisabled() { Tween::KillAll(*scrollStartImage); }

// In a tall level, only the lower part of the table is visible at first. Limits the visible part, and leaves room above it for a flag. The
// flag shows that there are more cards above. endObject marks the upper end of the whole table.
void ScrollLevelEffectView::Initialize(LevelViewController& level) {
    _scrollLevelEffect = LevelEffectController::Find<ScrollLevelEffect>(level.SolitaireEngine());
    auto& table = *level.levelTableViewController;
    table.window = LevelTableViewController::Window{.top = ScrollLevelEffect::WindowTop, .above = roomForFlag};
    _flag = SceneObject::FromTemplate(banner, level.overtTopHolderOverlay)->Get<ScrollLevelFlagsContainerView>();

    float topOfCards = 0;
    for (auto* card : level.SolitaireEngine().TableController.GetTableCards())
        topOfCards = std::max(topOfCards, card->GetPosition().y + card->CardHeight() / 2);
    endObject->SetParent(table.board, Keep::LocalPose);
    endObject->MoveToBack();
    endObject->SetLocalPosition({0, topOfCards + endObject->Size().y});
}

void ScrollLevelEffectView::AnimateStartFlow() {
    _flag->IgnoreUpdates = false;
    UpdateView();
    TweenExtensions::DoFullAlpha(startObject, 1, 0.4f, 0, Ease::Linear);
}

void ScrollLevelEffectView::UpdateView() {
    bool hasHiddenCards = _scrollLevelEffect->HasHiddenCards();
    _flag->Show(hasHiddenCards);
    startObject->SetActive(hasHiddenCards && !_flag->IgnoreUpdates);
    endObject->SetActive(!hasHiddenCards);
}
