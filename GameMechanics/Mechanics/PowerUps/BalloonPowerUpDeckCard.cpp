#include "GameMechanics/Mechanics/PowerUps/BalloonPowerUpDeckCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/UserActions/StockAction.h"

CARD_TYPE(BalloonPowerUp, BalloonPowerUpDeckCard)
CARD_TYPE(ZeppelinPowerUp, ZeppelinPowerUpDeckCard)

PowerUpDeckCardAction& BalloonPowerUpDeckCard::CreateActionFor(Card& tapped) {
    return Controller.Make<BalloonPowerUpAction>(*this, tapped);
}

// Sends a copter to the card that the player has tapped. A balloon brings this card into the stock. A zeppelin removes it, and brings a
// wildcard to the waste pile instead.
void BalloonPowerUpAction::AddFollowUps(SolitaireEngine& engine) {
    PropellerAction::Order order{.Target = &BaseCard, .FromPowerUp = true, .PowerUpAddStreak = DeckCard.IsImpactingStreakOnPlay()};
    if (_isZeppelin) {
        order.PropellerSkin = PropellerSkin::Zeppelin;
        order.IsSuperCopter = true;  // brings a wildcard
        order.TargetPile = true;     // to the waste pile
    }
    AddAutoCompleteAction(engine.Make<PropellerAction>(order));

    if (!_isZeppelin)
        StockAction::AddIfWasteIsEmpty(engine, *this);  // a zeppelin brings a card there itself
}
