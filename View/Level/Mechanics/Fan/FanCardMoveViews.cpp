#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Fan/FanCardAction.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Fan/FanCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

#include <cmath>
#include <numbers>

// Shows a gust of wind from the fan to a card. Uses the positions of the views, because a belt may have moved the fan and the card.
static void BlowTo(const Card& card, const CardViewRenderer& fan, LevelViewController& level) {
    auto view = level.GetCardViewRenderer(card.Id);
    if (!view)
        return;

    auto board = level.levelTableViewController->board;
    auto start = board->ToLocal(fan.Object().Position());
    auto end = board->ToLocal(view->Object().Position());
    auto fromCardToFan = start - end;
    float angle = 0;
    if (fromCardToFan.Length() >= 1e-15f)
        angle = std::atan2(fromCardToFan.y, fromCardToFan.x) * 180 / std::numbers::pi_v<float>;

    auto wind = SceneObject::FromTemplate("Cards/FanCardWindView", board);
    wind->SetLocalPosition(start);
    wind->SetLocalRotation(Quaternion::Of({0, 0, angle}));
    wind->SetLocalScale(0);
    Tween::LocalMove(wind, end, 0.6f).Ease(Ease::Linear);
    Tween::Scale(wind, 1, 0.5f).Delay(0.1f);
    auto group = wind->Get<CanvasGroup>();
    TweenExtensions::DoGroupFade(group, 0, 0.4f).Delay(0.6f).OnComplete({*group, [group] { group->Object().Destroy(); }});
}

static Routine ShowFan(FanCardAction& move, LevelViewController& level) {
    auto view = move.Success() ? level.GetCardViewRenderer(move.BaseCard.Id) : Ref<CardViewRenderer>();
    if (!view)
        co_return;

    view->DisableEventTrigger();
    view->Object().SetParent(level.popHolder);
    VibrationManager::Vibrate();
    view->Object().Get<FanCardViewRenderer>()->StartAnimation();
    for (auto* target : move.FanTargets)
        BlowTo(*target, *view, level);
    co_await Seconds(1.5);
    if (move.IsUndone)
        co_return;

    if (view)
        view->Object().SetActive(false);
    move.OnViewEnded(level.SolitaireEngine());
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(FanCardAction, ShowFan)

static Routine ShowFanReturn(FanCardUndoAction& move, LevelViewController& level) {
    auto view = level.GetCardViewRenderer(move.Step.BaseCard.Id);
    if (!view)
        co_return;

    view->Object().Get<FanCardViewRenderer>()->StopAnimation();
    view->Object().SetParent(view->Owner());
    view->ResetToOriginalTransform();
    view->Object().SetLocalScale(1);

    level.levelTableViewController->TurnCardsFaceDown(move.Step.BlockingCards);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
    view->EnableEventTrigger();
    co_await NextFrame();
}
MOVE_VIEW(FanCardUndoAction, ShowFanReturn)
