#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CardDealer/CardDealerEffect.h"
#include "GameMechanics/Mechanics/CardDealer/CardDealerEffectAction.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/CardDealer/CardDealerEffectView.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
Ref<CardDealerToasterView> FindToaster(const CardDealerEffect& effect, LevelViewController& level) {
    auto dealer = level.GetCardViewRenderer(effect.MyCard->Id);
    auto* view = dealer ? dynamic_cast<CardDealerEffectView*>(dealer->GetEffectView(effect.EffectType()).Find()) : nullptr;
    return view ? view->toasterView : Ref<CardDealerToasterView>();
}

// Onto its place, from the toaster. It can't be tapped before it has come out.
void PopCard(CardViewRenderer& view, Vector3 start, float delay) {
    auto card = Ref<SceneObject>(view.Object());
    view.TurnFaceDownInstant();
    view.DisableEventTrigger();
    card->SetPosition(start);
    card->SetLocalDegrees({0, 0, 90});
    card->SetLocalScale(0.75f);
    auto& place = view.Data->GetSettings();
    Tween::LocalJump(card, place.position, 360, 1, 0.7f).Delay(delay).OnKill({view, &CardViewRenderer::EnableEventTrigger});
    Tween::Scale(card, 1, 0.3f).Delay(delay);
    Tween::LocalRotate(card, place.rotation, 0.35f).Delay(delay + 0.15f);
}
}  // namespace

// The toaster leaves its card, which flies to the waste, and grows where it stood.
static Routine ShowDeal(CardDealerEffectAction& move, LevelViewController& level) {
    auto onCard = FindToaster(move.CardDealerEffect, level);
    if (move.CreatedCards.empty() || !onCard)
        co_return;
    auto& table = *level.levelTableViewController;
    auto toaster = SceneObject::FromTemplate("UI/Level/CardEffects/Toaster", level.popHolder);
    Finally putAway([toaster] {
        if (toaster)
            Tween::Scale(toaster, 0, 0.3f).OnKill({*toaster, [toaster] { toaster->Destroy(); }});
    });
    float scale = table.board->LocalScale().x;
    toaster->SetPosition(onCard->Object().Position());
    toaster->SetRotation(onCard->Object().Rotation());
    toaster->SetLocalScale(scale);
    Tween::Rotate(toaster, {}, 0.3f);
    co_await Tween::Scale(toaster, scale * CardDealerToasterView::PoppingScale, 0.3f);
    if (move.IsTakenBack)
        co_return;

    auto popping = toaster->Get<CardDealerToasterView>()->Pop(move.CreatedCards.size());
    auto start = toaster->Get<CardDealerToasterView>()->spawnPosition->Position();
    float delay = 0;
    for (auto& created : move.CreatedCards) {
        PopCard(*table.ShowCard(*created.Card, move), start, delay);
        table.TurnDown(created.BlockedElements);
        delay += CardDealerToasterView::Interval;
    }
    co_await Seconds(0.45);
    if (!move.IsTakenBack)
        co_await table.RevealOpenCards();
    co_await Until([&move, popping] { return move.IsTakenBack || !popping.IsPlaying(); });
}
MOVE_VIEW(CardDealerEffectAction, ShowDeal)

// The cards go back into the toaster, which is on its way back to the table.
static Routine ShowDealReturn(CardDealerUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    auto toaster = FindToaster(move.Step.CardDealerEffect, level);
    for (auto& created : move.Step.CreatedCards)
        if (auto view = table.TakeOut(*created.Card)) {
            auto card = Ref<SceneObject>(view->Object());
            view->DisableEventTrigger();
            view->StopMoving();
            card->SetParent(level.popHolder);
            Tween::Scale(card, 0.015f, 0.32f);
            TweenExtensions::DoDynamicJump(card, card->Position(), toaster ? Ref<SceneObject>(toaster->Object()) : Ref<SceneObject>(), 60,
                                           1, 0.43f)
                .OnKill({*card, [card] { card->Destroy(); }});
        }
    co_await table.RevealOpenCards();
}
MOVE_VIEW(CardDealerUndoAction, ShowDealReturn)
