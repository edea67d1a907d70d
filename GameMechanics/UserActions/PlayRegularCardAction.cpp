#include "GameMechanics/UserActions/PlayRegularCardAction.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/UserActions/ReturnCardToTable.h"
#include "GameMechanics/Mechanics/Rope/RopeElement.h"
#include "GameMechanics/Mechanics/Semaphore/InterceptAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

bool PlayRegularCardAction::CanPlay(SolitaireEngine& engine) const {
    return Forced || (BaseCard.CanPlay() && engine.CanMoveCardFromTableToWaste(BaseCard));
}

// Takes the card off the table. A card that the player has tapped goes to the waste pile. Copters, boosters and fans can also move a card
// into the stock or out of the level.
void PlayRegularCardAction::ExecuteLogic(SolitaireEngine& engine) {
    // The card may have left the table already: a rope may have pulled it away before a broom takes it.
    if (!BaseCard.InTable() || !CanPlay(engine))
        return;

    // Despite its name, BlockingCards has the elements that the card had covered. An undo lets the card cover them again.
    switch (PlaceCardTarget) {
    case PlaceCardTarget::Pile: BlockingCards = engine.MoveCardFromTableToWaste(BaseCard); break;
    case PlaceCardTarget::Stock: BlockingCards = engine.MoveCardFromTableToStock(BaseCard, /*randomize=*/true); break;
    default: BlockingCards = engine.RemoveElementFromTable(BaseCard);
    }
    _hasPlayed = true;

    ReserveRopedCards();  // a rope ties other cards to this one: follow-up moves will play them, and no other move may take them before
    bool isBlownAway = PlaceCardTarget == PlaceCardTarget::Outside && ForceActionSource == ForceActionSource::Fan;
    if (isBlownAway)
        PauseUncoveredViews(engine);  // the card stays visible until the fan blows, so don't turn over what lies under it yet

    bool isPlayedByPlayer = !Forced && !IsChildAction();
    if (isPlayedByPlayer && engine.LevelConfig().LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus) {
        BonusCoins = engine.LevelConfig().LevelWallet.BonusPlayCardCoins;
        engine.CoinsEarned += BonusCoins;
    }
}

// Tells the other elements that the card has left the table. Some react only if it was forced, for example by a copter.
void PlayRegularCardAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (!_hasPlayed)
        return;

    BaseCardAction::OnExecutedLogic(engine);
    if (BaseCard.GetEffect(CardEffectType::RopePoint))
        PauseUncoveredViews(engine);  // on the screen, other cards of the rope may still lie there, so don't turn over what is below yet
    if (Forced)
        engine.OnCardForcedRemovedFromTable(BaseCard, *this);
}

void PlayRegularCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_hasPlayed)
        return;

    engine.AddAutoActions(BaseCard, *this, AutoCompleteActions);
    BaseCardAction::FindAutoCompletedActions(engine);
    PullRopedCards(engine);
}

// Reserves all cards of the rope: no other move can take them, and their effects ignore this move.
void PlayRegularCardAction::ReserveRopedCards() {
    if (!BaseCard.GetEffect(CardEffectType::RopePoint))
        return;
    for (auto* card : RopeElement::FindGroup(BaseCard)) {
        bool isReserved = card->IgnoreEffectUpdate;
        if (isReserved)
            continue;
        card->IgnoreEffectUpdate = true;
        card->Marked = true;
        _ropedCards.push_back(card);
    }
}

// A rope ties several cards together: when one is played, it pulls the next one, and so on. If a booster took the first card, the others go
// the same way. If a power-up took it, the others go into the stock.
void PlayRegularCardAction::PullRopedCards(SolitaireEngine& engine) {
    if (!BaseCard.GetEffect(CardEffectType::RopePoint))
        return;

    bool isTakenByHelper = ForceActionSource == ForceActionSource::Booster || ForceActionSource == ForceActionSource::PowerUp;
    for (auto* card : RopeElement::FindGroup(BaseCard)) {
        auto* pulled = card->InTable() ? card->CreateAction() : nullptr;
        if (!pulled)
            continue;
        pulled->SetForced(isTakenByHelper ? ForceActionSource : ForceActionSource::Rope);
        pulled->VisualDelay = VisualDelay + 0.4f;
        pulled->Parent = this;
        AutoCompleteActions.push_back(pulled);

        auto* play = dynamic_cast<PlayRegularCardAction*>(pulled);
        if (!play)
            continue;  // only a PlayRegularCardAction pulls the next card, so this move has to do it
        // If the player has played the first card, all of them count for the streak, the bonus for cards played in a row.
        play->AddsStreak = isTakenByHelper ? AddsStreak : true;
        if (isTakenByHelper) {
            play->PlaceCardTarget = ForceActionSource == ForceActionSource::PowerUp ? PlaceCardTarget::Stock : PlaceCardTarget;
            play->ForceAction = ForceAction;  // the move of the booster or power-up
        }
        return;  // this card will pull the next one
    }
}

BaseUndoAction* PlayRegularCardAction::GetUndoAction(SolitaireEngine& engine) {
    return &engine.Make<ReturnCardToTable>(BaseCard, BlockingCards, PlaceCardTarget, ForceActionSource, BonusCoins, _ropedCards);
}

bool PlayRegularCardAction::ShouldAcquireStockMutex() const {
    return PlaceCardTarget == PlaceCardTarget::Stock || BaseCardAction::ShouldAcquireStockMutex();
}

bool PlayRegularCardAction::ShouldAcquireUndoMutex() const {
    return PlaceCardTarget == PlaceCardTarget::Stock || Forced || BaseCardAction::ShouldAcquireUndoMutex();
}

// While this returns true, the view of the element isn't updated. A card that is taken by force keeps its ice and the like until it flies.
// A semaphore that catches the card changes only when the card arrives.
bool PlayRegularCardAction::IsAnimating(const TableElement& element) const {
    if (&element == &BaseCard)
        return Forced && _hasPlayed && !HasStartedFlying && !IsUndone;
    return Intercept && Intercept->IsChanging(element);
}

void PlayRegularCardAction::PauseUncoveredViews(SolitaireEngine& engine) {
    _hasPausedViews = true;
    engine.TableController.PauseViewUpdates(BlockingCards);
}

// Resumes only the view updates that this move itself has paused. Another move may pause them for longer, for example when a
// CuttingBoard restacks the cards.
void PlayRegularCardAction::ResumeUncoveredViews(SolitaireEngine& engine) {
    if (!_hasPausedViews)
        return;
    _hasPausedViews = false;
    engine.TableController.ResumeViewUpdates(BlockingCards);
}
