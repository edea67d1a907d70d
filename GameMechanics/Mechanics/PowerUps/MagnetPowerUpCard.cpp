#include "GameMechanics/Mechanics/PowerUps/MagnetPowerUpCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"

CARD_TYPE(MagnetPowerUp, MagnetPowerUpCard)

PowerUpDeckCardAction& MagnetPowerUpCard::CreateActionFor(Card& tapped) { return Controller.Make<MagnetCardAction>(*this, tapped); }

// The magnet pulls the tapped card onto the waste pile, whether it fits or not.
void MagnetCardAction::AddFollowUps(SolitaireEngine& engine) {
    BaseCard.IgnoreEffectUpdate = true;  // makes all effects on the card inactive
    auto& play = engine.Make<PlayRegularCardAction>(BaseCard);
    play.SetForced(ForceActionSource::PowerUp);
    play.ForceAction = this;
    play.AddsStreak = DeckCard.IsImpactingStreakOnPlay();
    play.VisualDelay = 0.3f;
    play.DelayScroll = 1;  // a tall table scrolls a second later, so that the player sees the card leave
    AddAutoCompleteAction(play);
}
