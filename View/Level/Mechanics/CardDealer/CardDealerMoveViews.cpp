#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CardDealer/CardDealerEffect.h"
#include "GameMechanics/Mechanics/CardDealer/CardDealerEffectAction.h"
#include "View/Level/Cards/DealtCards.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/CardDealer/CardDealerEffectView.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
Ref<CardDealerToasterView> FindToaster(const CardDealerEffect& effect, LevelViewController& level) {
    auto dealer = level.GetCardViewRenderer(effect.MyCard->Id);
    auto* view = dealer ? dynamic_cast<CardDealerEffectView*>(dealer->GetEffectView(effect.EffectType()).Find()) : nullptr;
    return view ? view->toasterView : Ref<CardDealerToasterView>();
}
}  // namespace

// The player has played a card with a toaster on it. While that card flies to the waste, a larger toaster appears in its place, deals new
// cards onto the table, and disappears.
static Routine ShowDeal(CardDealerEffectAction& move, LevelViewController& level) {
    auto toasterOnCard = FindToaster(move.CardDealerEffect, level);
    if (move.CreatedCards.empty() || !toasterOnCard)
        co_return;

    auto& table = *level.levelTableViewController;
    auto toaster = SceneObject::FromTemplate("UI/Level/CardEffects/Toaster", level.popHolder);
    Finally shrinkToaster([toaster] {
        if (toaster)
            Tween::Scale(toaster, 0, 0.3f).OnKill({*toaster, [toaster] { toaster->Destroy(); }});
    });
    float scale = table.board->LocalScale().x;
    toaster->SetPosition(toasterOnCard->Object().Position());
    toaster->SetRotation(toasterOnCard->Object().Rotation());
    toaster->SetLocalScale(scale);
    Tween::Rotate(toaster, {}, 0.3f);
    co_await Tween::Scale(toaster, scale * CardDealerToasterView::PoppingScale, 0.3f);
    if (move.IsUndone)
        co_return;

    auto popping = toaster->Get<CardDealerToasterView>()->Pop(move.CreatedCards.size());
    auto start = toaster->Get<CardDealerToasterView>()->spawnPosition->Position();
    DealtCards::Jump(level, move, move.CreatedCards, {.position = start, .scale = 0.75f, .angle = 90}, CardDealerToasterView::Interval,
                     0.7f);
    co_await Seconds(0.45);
    if (!move.IsUndone)  // the cards below turn face up while the dealt cards still fly
        co_await table.RevealOpenCards();
    co_await Until([&move, popping] { return move.IsUndone || !popping.IsPlaying(); });
}
MOVE_VIEW(CardDealerEffectAction, ShowDeal)

// The cards fly back into the toaster, which itself is still returning to the table.
static Routine ShowDealReturn(CardDealerUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    auto toaster = FindToaster(move.Step.CardDealerEffect, level);
    DealtCards::ShowUndo(level, move.Step.CreatedCards, toaster ? Ref<SceneObject>(toaster->Object()) : Ref<SceneObject>(), 0.015f);
    co_await table.RevealOpenCards();
}
MOVE_VIEW(CardDealerUndoAction, ShowDealReturn)
