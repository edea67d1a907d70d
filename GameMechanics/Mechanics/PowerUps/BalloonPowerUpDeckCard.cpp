#include "GameMechanics/Mechanics/PowerUps/BalloonPowerUpDeckCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/UserActions/StockAction.h"

CARD_TYPE(BalloonPowerUp, BalloonPowerUpDeckCard)
CARD_TYPE(ZeppelinPowerUp, ZeppelinPowerUpDeckCard)

PowerUpDeckCardAction& BalloonPowerUpDeckCard::CreateActionFor(Card& tapped) {
    return Controller.Make<BalloonPowerUpAction>(*this, tapped);
}

void BalloonPowerUpAction::AddFollowUps(SolitaireEngine& engine) {
    auto& copter = engine.Make<PropellerAction>(
        PropellerAction::Order{.IsSuperCopter = _isSuperCopter,
                               .PropellerSkin = _isSuperCopter ? PropellerSkin::Zeppelin : PropellerSkin::Balloon,
                               .Target = &BaseCard,
                               .FromPowerUp = true,
                               .PowerUpAddStreak = DeckCard.IsImpactingStreakOnPlay(),
                               .TargetPile = _isSuperCopter});
    AddAutoCompleteAction(copter);
    if (!_isSuperCopter)  // a super copter brings a wildcard to the waste pile
        StockAction::AddIfWasteIsEmpty(engine, *this);
}
