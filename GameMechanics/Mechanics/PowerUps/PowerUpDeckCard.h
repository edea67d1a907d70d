#pragma once

#include "GameMechanics/Cards/Card.h"

class PowerUpDeckCardAction;

// A power-up that the player has brought into the level. It lies in the stock. Once it was drawn and is on top of the waste pile, it takes
// the next card that the player taps.
class PowerUpDeckCard : public Card {
public:
    using Card::Card;

    bool ReturnOnUnused = false;  // the player gets it back if it is still in the stock at the end
    bool IsFromUnlimited = false;

    static std::optional<::CardType> TypeOf(RewardType powerUp);  // empty if there is no card for it

    virtual RewardType GetMyMappingBaseRewardType() const = 0;

    // Returns whether the power-up can take this card. The move and IsPlayable() both use this function, so that they always agree.
    bool CanBeUsedOn(const Card& card) const;
    bool IsPlayable() const;  // true if there is a card that it can take
    // Returns null if the power-up can't take any card of the table. Then the tapped card is played as usual.
    BaseUserAction* CreateActionOn(Card& tapped) final;
    bool IsImpactingStreakOnPlay() const;
    bool ShouldResetStreakOnStock() const;

protected:
    virtual PowerUpDeckCardAction& CreateActionFor(Card& tapped) = 0;
    std::string DescribeKind() const override { return {}; }
};
