#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Propeller/PropellerCardAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"
#include "View/Level/Mechanics/Propeller/PropellerCardCardViewRenderer.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"
#include "View/Level/Moves/MoveViews.h"
#include "View/Level/TableViewFactory.h"

namespace {
Ref<FlyingObjectView> TakeOff(PropellerAction& move, LevelViewController& level) {
    auto copter = FlyingObjectView::Create(move.Sent.PropellerSkin, level.popHolder);
    auto place = level.stockViewController->wasteCardHolder->Position();
    float scale = 0.8125f;
    if (auto card = move.Sent.CardOwner ? level.GetCardViewRenderer(move.Sent.CardOwner->Id) : Ref<CardViewRenderer>()) {
        auto picture = card->Object().Get<PropellerCardCardViewRenderer>()->chopperImage;
        place = picture->Object().Position();
        picture->Object().SetActive(false);
        scale = 0.75f;
    } else if (auto bar = move.Sent.Streak ? StreakViewController::Of(level, *move.Sent.Streak) : Ref<StreakViewController>()) {
        place = bar->CurrentRewardPosition();
    }
    copter->Object().SetPosition(place);
    copter->Init(scale);
    return copter;
}

// Waits until the card from which the copter starts has a view. A card from a CardCollector gets its view only when the collector releases
// it.
Routine WaitForLandingPlace(const BaseUserAction* move, const Card* card, Ref<LevelViewController> level) {
    if (card && !level->GetCardViewRenderer(card->Id))
        co_await Until([=] { return move->IsTakenBack || level->IsSettled() || level->GetCardViewRenderer(card->Id); });
}

constexpr float GlideTime = 0.7f;  // how long a wildcard hangs below its zeppelin, in seconds

// Shows the wildcard that replaces the card. A cover on it dissolves, as if the old card turned into the new one.
Ref<CardViewRenderer> ShowWildcard(PropellerAction& move, LevelViewController& level, Ref<CardViewRenderer> card) {
    auto& stock = *level.stockViewController;
    auto place = card->Object().Position();
    card->Object().SetActive(false);
    if (!move.Sent.TargetPile) {
        stock.AddNewCardToStock(*move.SpawnedCard, place);
        auto view = stock.GetStockCardViewRendererById(move.SpawnedCard->Id);
        view->ShowTurningToWildCardVfx(GlideTime);
        return view;
    }
    auto view = TableViewFactory::CreateCard(level, *move.SpawnedCard, level.popHolder);
    view->Initialize();
    view->Object().SetPosition(place);
    stock.AddWasterCardRenderer(move.SpawnedCard->Id, view);
    view->ShowTurningToWildCardVfx(GlideTime);
    CardAnimations::GlideToWaste(*view, stock.wasteCardHolder, GlideTime);
    return view;
}
}  // namespace

// Lets the copter fly to its card and take it. If another move takes that card first, or if there is a better card, the copter flies on to
// a new one. However the flight ends, the copter leaves the screen.
static Routine ShowCopter(PropellerAction& move, LevelViewController& level) {
    if (!move.Target())
        co_return;
    co_await WaitForLandingPlace(&move, move.Sent.CardOwner, level);
    co_await Seconds((move.Sent.FromPowerUp ? 0 : 0.5) + 0.5 * move.Sent.Index);
    if (move.IsTakenBack)
        co_return;
    auto& engine = level.SolitaireEngine();
    auto copter = TakeOff(move, level);
    Finally leave([&copter] {
        if (copter)
            copter->FlyCopterOutside();
    });
    if (!move.Sent.FromPowerUp && engine.LevelConfig().LevelStreakSettings.DynamicBalloonTargeting)
        copter->Watch(move, level);

    float duration = 0.8f;
    while (true) {
        if (!move.CanTakeTarget())
            move.ChooseAgain(engine);
        if (!move.CanTakeTarget())
            co_return;  // no card is left to take
        copter->ClaimNewTarget();
        auto card = level.GetCardViewRenderer(move.Target()->Id);
        if (!card)
            co_return;
        if (move.Sent.FromPowerUp)
            duration = AnimationSettings::Instance().CalculatePowerUpFlyingDistanceDuration(copter->Object().Position(),
                                                                                            card->Object().Position());
        auto flight = copter->DoDynamicMove(card, duration);
        co_await Until([&] {
            return move.IsTakenBack || level.IsSettled() || !flight.IsPlaying() || copter->HasNewTarget() || !move.CanTakeTarget();
        });
        if (move.IsTakenBack || level.IsSettled())
            co_return;
        if (!copter->HasNewTarget() && move.CanTakeTarget())
            break;
        flight.Kill();
        duration = std::max(0.9f * duration, 0.4f);
    }

    copter->StopWatching();
    auto card = level.GetCardViewRenderer(move.Target()->Id);
    card->OnPropellerAttached();
    auto& play = move.PickUp(engine);
    move.AddAutoCompleteAction(play);
    copter->FollowTarget(move.SpawnedCard ? ShowWildcard(move, level, card) : card);
    level.ExecuteUserAction(play);
    co_await Seconds(move.Sent.FromPowerUp && move.Sent.IsSuperCopter ? GlideTime : 1);
    copter->FlyCopterOutside();
    copter = {};
    co_await Until([&play] { return play.IsFinished; });  // also waits for the follow-up moves, for example a full streak
}
MOVE_VIEW(PropellerAction, ShowCopter)

static Routine ShowCopterReturn(CardCopterUndoAction& move, LevelViewController& level) {
    auto* wildcard = move.Step.SpawnedCard;
    if (!wildcard)
        co_return;
    auto card = level.GetCardViewRenderer(move.Step.Target()->Id);
    auto& stock = *level.stockViewController;
    if (!move.Step.Sent.TargetPile)
        co_return stock.TakeCardFromStock(*wildcard, card->Object().Position());
    if (auto view = stock.GetWastedCardViewRendererById(wildcard->Id)) {
        stock.RemoveCardViewById(wildcard->Id);
        view->Object().Destroy();
    }
}
MOVE_VIEW(CardCopterUndoAction, ShowCopterReturn)

static Routine ShowStart(PropellerCardAction& move, LevelViewController& level) {
    if (!move.Success())
        co_return;
    co_await WaitForLandingPlace(&move, &move.BaseCard, level);
    auto view = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!view)
        co_return;
    view->DisableEventTrigger();
    co_await level.levelTableViewController->RevealOpenCards();
    co_await Seconds(0.5);  // the copter takes off from the card
    if (move.IsTakenBack || !view)
        co_return;
    co_await Tween::LocalMove(view->Object(), view->Object().LocalPosition() + Vector3{0, 60}, 0.7f);
    if (!move.IsTakenBack && view)
        view->DoAlphaAnimation(0, 0.2f, 1, 0);
    co_await Seconds(0.2);
    if (!move.IsTakenBack && view)
        view->Object().SetActive(false);
}
MOVE_VIEW(PropellerCardAction, ShowStart)

static Routine ShowStartReturn(PropellerCardUndoAction& move, LevelViewController& level) {
    auto& card = move.Step.BaseCard;
    auto view = level.GetCardViewRenderer(card.Id);
    if (!view)
        co_return;
    level.levelTableViewController->TurnDown(move.Step.BlockingCards);
    view->StopMoving();
    view->Object().SetActive(true);
    view->Object().Get<PropellerCardCardViewRenderer>()->chopperImage->Object().SetActive(true);
    view->DoAlphaAnimation(1, 0.2f, -1, 0);
    auto way = view->JumpCard(view->Owner(), card.GetPosition(), card.GetSettings().rotation, true, false);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
    view->EnableEventTrigger();
    co_await way;
}
MOVE_VIEW(PropellerCardUndoAction, ShowStartReturn)
