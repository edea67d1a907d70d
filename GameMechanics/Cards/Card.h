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
    virtual std::optional<CardColor> GetCardColor() const = 0;  // empty for a joker whose condition is a rank

protected:
    ~IFilterable() = default;
};

// A card of a level: on the table, in the stock or on the waste pile. It has effects, decides which cards it can be played onto, and
// creates the move for a tap on it.
class Card : public TableElement {
public:
    Card(SolitaireEngine& engine, CardSettingsInfo& settings) : TableElement(engine, settings), SettingsInfo(settings) {}

    CardSettingsInfo& SettingsInfo;
    bool IgnoreBlockingEffect = false;  // true: HasBlockingEffects() returns false
    bool IgnoreEffectUpdate = false;    // true while a move is taking the card: its effects are inactive
    Card* Replaces = nullptr;           // the card whose place on the table this one has taken, or null
    bool StaysMarked = false;           // true for cards that an exploding bomb has created: copters and similar moves never choose them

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
    bool IsHidden() const;  // true if something on the table hides the card, so that the player can't reach it
    // The order of the effects matters. To restore a removed effect at its old place, pass the index that RemoveEffect() had returned.
    void AddEffect(BaseCardEffect* effect, size_t index = SIZE_MAX);
    size_t RemoveEffect(CardEffectType type);
    bool HasActiveEffects() const;
    bool BlockGeneratorCounter() const;
    int CountEffectForGoal(CardEffectType type) const;
    void RestoreEffects(const List<BaseCardEffect*, 2>& before);  // restores this list in its order
    // When another card replaces this one, MoveEffects() moves the effects that the new card can have. RestoreEffects() undoes that.
    void MoveEffects(Card& successor);
    void RestoreEffects(Card& successor, const List<BaseCardEffect*, 2>& before);

    // ---- Playing
    bool CanPlay() const { return IsInPlay() && IsOpen() && !HasBlockingEffects(); }
    // Returns whether this card can be played onto baseCard. If checkOverrideEffects is true and an effect replaces what a tap on this
    // card does, the effect decides.
    bool CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects);
    BaseUserAction* CreateAction();
    // Called for the top card of the waste pile when the player taps a card of the table. Returns a move if this card acts on the
    // tapped one, as a power-up does. Returns null if the tapped card is played as usual.
    virtual BaseUserAction* CreateActionOn(Card& tapped) { return nullptr; }

    // ---- What can take the card
    virtual bool CanBeUsedByPropeller() const;
    virtual bool CanBeUsedByAirPlane() const;
    virtual bool CanBeUsedByBooster(RewardType booster) const;
    virtual bool CanBeUsedByPowerUp(RewardType powerUp) const;
    // Returns the card's weight for a copter, which takes the card with the highest weight. If trace isn't null, appends
    // the parts of the sum to it.
    virtual int GetPropellerWeight(const List<Card*, 16>& openCards, Card* topPileCard, std::string* trace) const;

    // True for cards that needn't be played: their AddAutoAction() lets them act as soon as nothing lies on them. The engine doesn't
    // ask the effects on such a card for follow-up moves.
    virtual bool ActsByItself() const { return false; }
    virtual bool IsRequiredForWin() const { return true; }
    virtual float CardHeight() const { return CardUtil::RegularCardSize.y; }

    std::string Describe() const final;

protected:
    virtual std::string DescribeKind() const = 0;  // the state of this kind of card, without its effects
    // Implements CanPlayOnOtherCard() for this kind of card, without looking at its effects.
    virtual bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) { return true; }
    virtual BaseUserAction* CreateDefaultAction();
    RotatedRect CreateRotatedRect() const override;

private:
    List<BaseCardEffect*, 2> _effects;
};
