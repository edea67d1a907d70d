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
    auto fromCardToFan = start - end;  // not the other way round, because the wind blows to the left in its picture
    float angle = std::atan2(fromCardToFan.y, fromCardToFan.x) * 180 / std::numbers::pi_v<float>;

    auto wind = SceneObject::FromTemplate("Cards/FanCardWindView", board);
    wind->SetLocalPosition(start);
    wind->SetLocalRotation(Quaternion::Of({0, 0, angle}));
    wind->SetLocalScale(0);
    Tween::LocalMove(wind, end, 0.6f).Ease(Ease::Linear);
    Tween::Scale(wind, 1, 0.5f).Delay(0.1f);
    auto group = wind->Get<CanvasGroup>();
    TweenExtensions::DoGroupFade(group, 0, 0.4f).Delay(0.6f).OnComplete({*group, [group] { group->Object().Destroy(); }});
}

// A fan starts by itself when nothing covers it any more. It blows up to three cards off the table, and disappears. This only shows the fan
// and its wind; other moves show how the cards fly away.
static Routine ShowFan(FanCardAction& move, LevelViewController& level) {
    bool hasBlown = move.Success();  // false if another move had already started the fan
    auto view = hasBlown ? level.GetCardViewRenderer(move.BaseCard.Id) : Ref<CardViewRenderer>();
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

    // The cards below the fan had to lie face down until it was gone. OnViewEnded() allows them to turn face up.
    move.OnViewEnded(level.SolitaireEngine());
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(FanCardAction, ShowFan)

// Puts the fan back into its place, at once and without wind.
static Routine ShowFanReturn(FanCardUndoAction& move, LevelViewController& level) {
    auto view = level.GetCardViewRenderer(move.Step.BaseCard.Id);
    if (!view)
        co_return;

    view->Object().Get<FanCardViewRenderer>()->StopAnimation();
    view->Object().SetParent(view->Owner());  // back from popHolder to where the card lies: the table, or a belt
    view->ResetToOriginalTransform();
    view->Object().SetLocalScale(1);

    auto& cardsBelow = move.Step.BlockingCards;
    level.levelTableViewController->TurnCardsFaceDown(cardsBelow);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
    view->EnableEventTrigger();
    co_await NextFrame();  // the undo lasts until the next frame
}
MOVE_VIEW(FanCardUndoAction, ShowFanReturn)
