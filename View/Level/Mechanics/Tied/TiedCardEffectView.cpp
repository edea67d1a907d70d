#include "View/Level/Mechanics/Tied/TiedCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/Tied/TiedCardEffect.h"
#include "View/Level/Mechanics/Tied/TiedEffectConditionRenderer.h"

COMPONENT(TiedCardEffectView, BaseCardEffectView, topChain, bottomChain, topLeft, topRight, bottomLeft, bottomRight)

// A tied card has two ropes across it, each with up to two seals. Each seal shows a condition: which cards break it.
void TiedCardEffectView::OnAttached() {
    auto& tie = static_cast<TiedCardEffect&>(*CardEffect);
    auto findCondition = [](auto& conditions, size_t index) { return index < conditions.size() ? &conditions[index] : nullptr; };
    topLeft->InitializeView(findCondition(tie.TopConditions, 0));
    topRight->InitializeView(findCondition(tie.TopConditions, 1));
    bottomLeft->InitializeView(findCondition(tie.BottomConditions, 0));
    bottomRight->InitializeView(findCondition(tie.BottomConditions, 1));
    ShowRopesInstant(tie.IsTied());
}

// Shows which seals are left. The ropes stay until all of them have broken.
void TiedCardEffectView::UpdateView() {
    auto& tie = static_cast<TiedCardEffect&>(*CardEffect);
    Object().SetActive(tie.MyCard->InTable());
    for (auto& seal : {topLeft, topRight, bottomLeft, bottomRight})
        seal->UpdateView();

    if (tie.IsTied() == _areRopesShown)
        return;
    if (tie.IsTied())
        ShowRopesInstant(/*areShown=*/true);
    else
        HideRopes();
}

void TiedCardEffectView::ShowRopesInstant(bool areShown) {
    _areRopesShown = areShown;
    for (auto& rope : {topChain, bottomChain}) {
        Tween::KillAll(rope->Object());
        rope->Object().SetActive(areShown);
        rope->Object().SetLocalRotation({});
        rope->SetAlpha(1);
    }
}

// The last seal has broken, and the ropes fall off the card.
void TiedCardEffectView::HideRopes() {
    _areRopesShown = false;
    for (auto& rope : {topChain, bottomChain}) {
        auto fall = Tween::Sequence().On(rope->Object());
        fall.Append(TweenExtensions::DOSafeFade(rope, 0, 0.4f));
        fall.Join(Tween::LocalRotate(rope->Object(), {0, 0, -20}, 0.4f));
        fall.OnComplete({*this, [rope] { rope->Object().SetActive(false); }});
    }
}
