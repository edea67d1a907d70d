#include "GameMechanics/Mechanics/PairCard/PairCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/PairCard/PairCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
void PlaySound(const Card& card) {
    AudioManager::Instance().PlaySfx(card.SettingsInfo.PairCardType == PairCardType::Cactus ? "Level/cactus_play" : "Level/water_pot_play");
}

// Spins the card off the screen, past one of the upper corners.
Tween ThrowAway(CardViewRenderer& view, LevelViewController& level, bool isLeft) {
    auto screen = level.popHolder->Size();
    view.DisableEventTrigger();
    view.Object().SetParent(level.popHolder);
    Tween::LocalRotate(view.Object(), {0, 0, 1080}, 0.5f, RotateMode::AddLocal);
    return Tween::LocalMove(view.Object(), {(screen.x / 2 + 100) * (isLeft ? -1.0f : 1.0f), screen.y / 2 + 100, 0}, 0.5f);
}
}  // namespace

static Routine ShowPairing(PairCardAction& move, LevelViewController& level) {
    auto tapped = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!tapped)
        co_return;
    if (!move.HasUndo())
        co_return tapped->Refuse();
    auto target = level.GetCardViewRenderer(move.TargetCard->Id);
    tapped->StopShaking();
    tapped->DisableEventTrigger();
    target->DisableEventTrigger();
    PlaySound(move.BaseCard);
    level.PlayCardEffect(*tapped);
    bool isTargetLeft = target->Object().Position().x < tapped->Object().Position().x;
    target->Object().MoveToFront();
    tapped->Object().MoveToFront();
    co_await tapped->JumpCard(target->Object().Parent(), target->Object().LocalPosition(), move.TargetCard->GetSettings().rotation, true,
                              false);
    if (move.IsTakenBack)
        co_return;

    PlaySound(*move.TargetCard);
    Tween away;
    if (!move.NewCactusCard) {
        ThrowAway(*tapped, level, isTargetLeft);
        away = ThrowAway(*target, level, !isTargetLeft);
    } else {
        level.GetCardViewRenderer(move.CactusCard->Id)->Object().SetActive(false);
        if (auto grown = level.levelTableViewController->ShowCard(*move.NewCactusCard, move))
            grown->Object().Get<PairCardViewRenderer>()->AnimateImageScale();
        away = ThrowAway(*level.GetCardViewRenderer(move.WaterPot->Id), level, isTargetLeft);
    }
    co_await level.levelTableViewController->RevealOpenCards();
    co_await away;
    if (!move.IsTakenBack)
        for (auto* card : {&move.BaseCard, move.TargetCard})
            level.GetCardViewRenderer(card->Id)->Object().SetActive(false);
}
MOVE_VIEW(PairCardAction, ShowPairing)

static Routine ShowPairingReturn(UndoPairCardAction& move, LevelViewController& level) {
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    auto& table = *level.levelTableViewController;
    if (auto* grown = move.Step.NewCactusCard)
        table.RemoveCard(*grown);
    level.levelTableViewController->TurnDown(move.Step.BaseCardBlocked);
    level.levelTableViewController->TurnDown(move.Step.TargetCardBlocked);
    Tween way;
    for (auto* card : {move.Step.TargetCard, &move.Step.BaseCard})
        if (auto view = level.GetCardViewRenderer(card->Id)) {
            view->StopMoving();
            view->Object().SetActive(true);
            view->UpdateAlpha(1);
            view->Object().Get<PairCardViewRenderer>()->AnimateImageScale();
            bool isThere =
                view->Object().Parent() == view->Owner() && (view->Object().LocalPosition() - card->GetPosition()).Length() < 1e-5f;
            if (!isThere)
                way = view->JumpCard(view->Owner(), card->GetPosition(), card->GetSettings().rotation, true, true);
        }
    co_await way;
    table.UpdateSiblingIndexesOnReturn();
    for (auto* card : {move.Step.TargetCard, &move.Step.BaseCard})
        if (auto view = level.GetCardViewRenderer(card->Id); view && card->InTable())
            view->EnableEventTrigger();
    co_await table.RevealOpenCards();  // a cactus may have left the table before it was shown; then it still lies face down
}
MOVE_VIEW(UndoPairCardAction, ShowPairingReturn)
