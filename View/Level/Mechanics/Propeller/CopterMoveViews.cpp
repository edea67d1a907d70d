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
// A copter fetches a card of the table. Some look like a balloon, others like a zeppelin. Creates the copter where it takes off: at a card,
// at the bar of a full streak, or at the waste.
Ref<FlyingObjectView> CreateCopter(PropellerAction& move, LevelViewController& level) {
    auto copter = FlyingObjectView::Create(move.Options.PropellerSkin, level.popHolder);
    auto card = move.Options.CardOwner ? level.GetCardViewRenderer(move.Options.CardOwner->Id) : Ref<CardViewRenderer>();
    auto streakBar = move.Options.Streak ? StreakViewController::Of(level, *move.Options.Streak) : Ref<StreakViewController>();

    auto start = level.stockViewController->wasteCardHolder->Position();  // for a power-up, which lies on the waste
    float startScale = 0.8125f;
    if (card) {
        auto picture = card->Object().Get<PropellerCardCardViewRenderer>()->chopperImage;
        start = picture->Object().Position();
        startScale = 0.75f;
        picture->Object().SetActive(false);  // the copter itself replaces the picture on the card
    } else if (streakBar) {
        start = streakBar->CurrentRewardPosition();
    }
    copter->Object().SetPosition(start);
    copter->Init(startScale);
    return copter;
}

// Waits until the card from which the copter starts has a view. A card from a CardCollector gets its view only when the collector releases
// it.
Routine WaitUntilCardIsShown(const BaseUserAction* move, const Card* card, Ref<LevelViewController> level) {
    if (card && !level->GetCardViewRenderer(card->Id))
        co_await Until([=] { return move->IsUndone || level->IsSettled() || level->GetCardViewRenderer(card->Id); });
}

constexpr float GlideSeconds = 0.7f;  // how long a wildcard hangs below its zeppelin, in seconds

// A zeppelin (super copter) removes the card that it has fetched and brings a wildcard instead, into the stock or onto the waste pile.
// Hides the old card and shows the wildcard in its place. A cover on the wildcard dissolves, as if the old card turned into the new one.
Ref<CardViewRenderer> ShowWildcard(PropellerAction& move, LevelViewController& level, Ref<CardViewRenderer> card) {
    auto& stock = *level.stockViewController;
    auto cardPosition = card->Object().Position();
    card->Object().SetActive(false);
    bool goesToStock = !move.Options.TargetPile;  // TargetPile: the waste pile
    if (goesToStock) {
        stock.AddNewCardToStock(*move.SpawnedCard, cardPosition);
        auto view = stock.GetStockCardViewRendererById(move.SpawnedCard->Id);
        view->ShowTurningToWildCardVfx(GlideSeconds);
        return view;
    }

    auto view = TableViewFactory::CreateCard(level, *move.SpawnedCard, level.popHolder);
    view->Initialize();
    view->Object().SetPosition(cardPosition);
    stock.AddWasterCardRenderer(move.SpawnedCard->Id, view);
    view->ShowTurningToWildCardVfx(GlideSeconds);
    CardAnimations::GlideToWaste(*view, stock.wasteCardHolder, GlideSeconds);
    return view;
}

// Lets the copter fly to its card, move.Target(). The player goes on playing meanwhile, so another move may take this card first, or a
// better card may appear. Then the copter flies on to another one. Returns false if it never arrives.
Answer<bool> FlyToTarget(PropellerAction& move, LevelViewController& level, Ref<FlyingObjectView> copter) {
    auto& engine = level.SolitaireEngine();
    float duration = 0.8f;
    while (true) {
        if (!move.CanTakeTarget())
            move.ChooseAgain(engine);
        if (!move.CanTakeTarget())
            co_return false;  // no card is left
        copter->ClearNewTarget();  // HasNewTarget() becomes true when the copter chooses a better card (see FlyingObjectView::Watch)
        auto card = level.GetCardViewRenderer(move.Target()->Id);
        if (!card)
            co_return false;

        if (move.Options.FromPowerUp)
            duration = AnimationSettings::Instance().CalculatePowerUpFlyingDistanceDuration(copter->Object().Position(),
                                                                                            card->Object().Position());
        auto flight = copter->DoDynamicMove(card, duration);
        co_await Until(
            [&] { return move.IsUndone || level.IsSettled() || !flight.IsPlaying() || copter->HasNewTarget() || !move.CanTakeTarget(); });
        if (move.IsUndone || level.IsSettled())
            co_return false;

        bool hasArrived = !copter->HasNewTarget() && move.CanTakeTarget();
        if (hasArrived)
            co_return true;
        flight.Kill();
        duration = std::max(0.9f * duration, 0.4f);  // each further flight is a bit faster
    }
}
}  // namespace

// A copter, drawn as a balloon or a zeppelin, flies to a card of the table and takes it into the stock or onto the waste pile. Only when it
// arrives, the rules take the card off the table (CreatePickUpAction). However the flight ends, the copter leaves the screen.
static Routine ShowCopter(PropellerAction& move, LevelViewController& level) {
    if (!move.Target())
        co_return;
    auto* startCard = move.Options.CardOwner;  // null if the copter doesn't start from a card
    co_await WaitUntilCardIsShown(&move, startCard, level);
    co_await Seconds((move.Options.FromPowerUp ? 0 : 0.5) + 0.5 * move.Options.Index);  // several copters start one after the other
    if (move.IsUndone)
        co_return;

    auto& engine = level.SolitaireEngine();
    auto copter = CreateCopter(move, level);
    Finally leave([&copter] {
        if (copter)
            copter->FlyCopterOutside();
    });
    bool looksForBetterCards = !move.Options.FromPowerUp && engine.LevelConfig().LevelStreakSettings.DynamicBalloonTargeting;
    if (looksForBetterCards)
        copter->Watch(move, level);  // if the player plays a card during the flight, the copter chooses its target again
    bool hasArrived = co_await FlyToTarget(move, level, copter);
    if (!hasArrived)
        co_return;

    copter->StopListening();  // from now on, it keeps its target
    auto card = level.GetCardViewRenderer(move.Target()->Id);
    card->OnPropellerAttached();
    auto& play = move.CreatePickUpAction(engine);
    move.AddAutoCompleteAction(play);  // makes it a follow-up of this move, so that one undo takes back both
    bool bringsWildcard = move.SpawnedCard;  // a super copter removes the card, and brings a wildcard instead
    auto carriedCard = bringsWildcard ? ShowWildcard(move, level, card) : card;
    copter->FollowTarget(carriedCard);
    level.ExecuteUserAction(play);

    bool isZeppelinPowerUp = move.Options.FromPowerUp && move.Options.IsSuperCopter;
    co_await Seconds(isZeppelinPowerUp ? GlideSeconds : 1);
    copter->FlyCopterOutside();
    copter = {};
    co_await Until([&play] { return play.IsFinished; });  // also waits for the follow-up moves, for example a full streak
}
MOVE_VIEW(PropellerAction, ShowCopter)

// An undo of a copter's flight. If the copter was a zeppelin, it has brought a wildcard, which disappears again. The card that the copter
// had taken off the table returns with another undo.
static Routine RemoveWildcardOfZeppelin(CardCopterUndoAction& move, LevelViewController& level) {
    auto* wildcard = move.Step.SpawnedCard;
    if (!wildcard)
        co_return;

    auto& stock = *level.stockViewController;
    bool isInStock = !move.Step.Options.TargetPile;  // otherwise it lies on the waste pile
    if (isInStock) {
        auto takenCard = level.GetCardViewRenderer(move.Step.Target()->Id);  // still has its place on the table, even if it is hidden
        stock.RemoveCardFromStock(*wildcard, /*to=*/takenCard->Object().Position());
    } else if (auto view = stock.GetWastedCardViewRendererById(wildcard->Id)) {
        stock.RemoveCardViewById(wildcard->Id);
        view->Object().Destroy();
    }
}
MOVE_VIEW(CardCopterUndoAction, RemoveWildcardOfZeppelin)

// A card with a copter on it starts by itself when nothing covers it any more. The copter takes off, and the empty card rises a little and
// fades out. ShowCopter() shows the flight.
static Routine ShowStart(PropellerCardAction& move, LevelViewController& level) {
    if (!move.Success())
        co_return;
    co_await WaitUntilCardIsShown(&move, &move.BaseCard, level);
    auto view = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!view)
        co_return;

    view->DisableEventTrigger();
    co_await level.levelTableViewController->RevealOpenCards();
    co_await Seconds(0.5);  // the copter takes off from the card
    if (move.IsUndone || !view)
        co_return;

    co_await Tween::LocalMove(view->Object(), view->Object().LocalPosition() + Vector3{0, 60}, 0.7f);
    if (!move.IsUndone && view)
        view->DoAlphaAnimation(/*endValue=*/0, /*duration=*/0.2f, /*initialValue=*/1, /*delay=*/0);
    co_await Seconds(0.2);
    if (!move.IsUndone && view)
        view->Object().SetActive(false);
}
MOVE_VIEW(PropellerCardAction, ShowStart)

// The card returns to its place, with the copter on it.
static Routine ShowStartReturn(PropellerCardUndoAction& move, LevelViewController& level) {
    auto& card = move.Step.BaseCard;
    auto view = level.GetCardViewRenderer(card.Id);
    if (!view)
        co_return;

    auto& cardsBelow = move.Step.BlockingCards;
    level.levelTableViewController->TurnCardsFaceDown(cardsBelow);
    view->StopMoving();
    view->Object().SetActive(true);
    view->Object().Get<PropellerCardCardViewRenderer>()->chopperImage->Object().SetActive(true);
    view->DoAlphaAnimation(/*endValue=*/1, /*duration=*/0.2f, /*initialValue=*/-1, /*delay=*/0);  // -1: from the current alpha
    auto jump =
        view->JumpCard(view->Owner(), card.GetPosition(), card.GetSettings().rotation, /*isLocalJump=*/true, /*hasJumpPower=*/false);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
    view->EnableEventTrigger();
    co_await jump;
}
MOVE_VIEW(PropellerCardUndoAction, ShowStartReturn)
