#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseCardEffect;
class CardWithRank;
enum class RewardType : int32_t;

// Interface of cards that can be tested against a CardFilter.
class IFilterable {
public:
    virtual bool IsMatching(const CardFilter& filter) const = 0;
    virtual std::optional<CardColor> GetCardColor() const = 0;  // empty for a joker that fits a rank

protected:
    ~IFilterable() = default;
};

// A card of a level: on the table, in the stock or on the waste. It has effects, decides which cards it can be played onto,
// and creates the move for a tap on it.
class Card : public TableElement {
public:
    Card(SolitaireEngine& engine, CardSettingsInfo& settings) : TableElement(engine, settings), SettingsInfo(settings) {}

    CardSettingsInfo& SettingsInfo;
    bool IgnoreBlockingEffect = false;  // true: HasBlockingEffects() returns false
    bool IgnoreEffectUpdate = false;    // true while a move is taking the card: its effects are inactive
    Card* Replaces = nullptr;           // the card whose place on the table it took
    bool StaysMarked = false;           // for the cards that a bomb leaves: copters and the like never choose them

    void Unmark() { Marked = StaysMarked; }

    Card* AsCard() final { return this; }
    virtual CardWithRank* AsRanked() { return nullptr; }
    virtual IFilterable* AsFilterable() { return nullptr; }
    ::CardType CardType() const { return SettingsInfo.CardType; }

    // ---- Effects, in the order in which they were added
    const List<BaseCardEffect*, 2>& GetEffects() const { return _effects; }
    BaseCardEffect* GetEffect(CardEffectType type) const;
    bool HasActiveEffect(CardEffectType type) const;
    bool HasBlockingEffects() const;
    bool HasOverridenEffects() const;
    bool IsHidden() const;  // by something else on the table, so the player can't reach it
    // The order of the effects matters. To bring an effect back, pass the index that RemoveEffect() had returned.
    void AddEffect(BaseCardEffect* effect, size_t place = SIZE_MAX);
    size_t RemoveEffect(CardEffectType type);
    bool HasActiveEffects() const;
    bool BlockGeneratorCounter() const;
    int CountEffectForGoal(CardEffectType type) const;
    void TakeBackEffects(const List<BaseCardEffect*, 2>& before);  // restores this list in its order
    // When another card replaces this one, MoveEffects() moves the effects that the new card can have. TakeBackEffects() undoes that.
    void MoveEffects(Card& successor);
    void TakeBackEffects(Card& successor, const List<BaseCardEffect*, 2>& before);

    // ---- Playing
    bool CanPlay() const { return IsInPlay() && IsOpen() && !HasBlockingEffects(); }
    // Returns whether the card can be played onto that one. If checkOverrideEffects is true, an effect that
    // replaces what a tap does decides it.
    bool CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects);
    BaseUserAction* CreateAction();
    // Called for the top card of the waste when the player taps a card of the table. Returns the move if this card takes the tapped
    // one, or null if that is played as usual.
    virtual BaseUserAction* CreateActionOn(Card& tapped) { return nullptr; }

    // ---- What can take the card
    virtual bool CanBeUsedByPropeller() const;
    virtual bool CanBeUsedByAirPlane() const;
    virtual bool CanBeUsedByBooster(RewardType booster) const;
    virtual bool CanBeUsedByPowerUp(RewardType powerUp) const;
    // Returns the card's weight as the target of a copter, which takes the card with the highest one. If trace isn't null,
    // appends the parts of the sum to it.
    virtual int GetPropellerWeight(const List<Card*, 16>& openCards, Card* topPileCard, std::string* trace) const;

    // True for cards that act as soon as nothing lies on them, in AddAutoAction(). The engine doesn't ask the
    // effects on such a card for follow-ups.
    virtual bool ActsByItself() const { return false; }
    virtual bool IsRequiredForWin() const { return true; }
    virtual float CardHeight() const { return CardUtil::RegularCardSize.y; }

    std::string Describe() const final;

protected:
    virtual std::string DescribeKind() const = 0;  // the state of this kind of card, without its effects
    // The rule for this kind of card, without its effects.
    virtual bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) { return true; }
    virtual BaseUserAction* CreateDefaultAction();
    RotatedRect CreateRotatedRect() const override;

private:
    List<BaseCardEffect*, 2> _effects;
};
