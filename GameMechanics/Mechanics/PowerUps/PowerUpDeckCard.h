#pragma once

#include "GameMechanics/Cards/Card.h"

class PowerUpDeckCardAction;

// A power-up that the player has brought along. It waits in the stock; once it lies on top of the waste it takes the next
// card that is tapped.
class PowerUpDeckCard : public Card {
public:
    using Card::Card;

    bool ReturnOnUnused = false;   // goes back to the player when it is still in the stock at the end
    bool IsFromUnlimited = false;

    static std::optional<::CardType> TypeOf(RewardType powerUp);  // none for what has no card

    virtual RewardType GetMyMappingBaseRewardType() const = 0;

    // The one answer that the move, the screen and the choice of a card rely on.
    bool CanTake(const Card& card) const;
    bool IsPlayable() const;  // some card can be taken
    BaseUserAction* CreateActionOn(Card& tapped) final;  // none while it can take no card at all: others are played as ever
    bool IsImpactingStreakOnPlay() const;
    bool ShouldResetStreakOnStock() const;

protected:
    virtual PowerUpDeckCardAction& TakeCard(Card& tapped) = 0;
    std::string DescribeKind() const override { return {}; }
};
