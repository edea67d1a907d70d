#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseCardEffect;
class CardWithRank;
enum class RewardType : int32_t;

// Cards that can be tested against a filter.
class IFilterable {
public:
    virtual bool IsMatching(const CardFilter& filter) const = 0;
    virtual std::optional<CardColor> GetCardColor() const = 0;  // none for a joker that asks for a rank

protected:
    ~IFilterable() = default;
};

// A card of a level, on the table, in the stock or on the waste. It carries effects, says what it may be played onto, and
// which move a tap on it makes.
class Card : public TableElement {
public:
    Card(SolitaireEngine& engine, CardSettingsInfo& settings) : TableElement(engine, settings), SettingsInfo(settings) {}

    CardSettingsInfo& SettingsInfo;
    bool IgnoreBlockingEffect = false;  // reports no blocking effect
    bool IgnoreEffectUpdate = false;    // its effects sleep while a move carries it
    Card* Replaces = nullptr;           // whose place on the table it took
    bool StaysMarked = false;           // what a bomb leaves behind: no copter or the like ever chooses it

    void Unmark() { Marked = StaysMarked; }

    Card* AsCard() final { return this; }
    virtual CardWithRank* AsRanked() { return nullptr; }
    virtual IFilterable* AsFilterable() { return nullptr; }
    ::CardType CardType() const { return SettingsInfo.CardType; }

    // ---- effects, in the order in which they were added
    const List<BaseCardEffect*, 2>& GetEffects() const { return _effects; }
    BaseCardEffect* GetEffect(CardEffectType type) const;
    bool HasActiveEffect(CardEffectType type) const;
    bool HasBlockingEffects() const;
    bool HasOverridenEffects() const;
    bool IsHidden() const;  // by something else on the table: nobody can reach it
    // Their order counts: whoever brings an effect back puts it into the place that it had.
    void AddEffect(BaseCardEffect* effect, size_t place = SIZE_MAX);
    size_t RemoveEffect(CardEffectType type);
    bool HasActiveEffects() const;
    bool BlockGeneratorCounter() const;
    int CountEffectForGoal(CardEffectType type) const;
    void TakeBackEffects(const List<BaseCardEffect*, 2>& before);  // into their order from then
    // When another card takes its place, the effects that fit there move on. The undo brings them back.
    void MoveEffects(Card& successor);
    void TakeBackEffects(Card& successor, const List<BaseCardEffect*, 2>& before);

    // ---- play
    bool CanPlay() const { return IsInPlay() && IsOpen() && !HasBlockingEffects(); }
    // Whether it may be played onto that card, asking an effect that replaces its play first.
    bool CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects);
    BaseUserAction* CreateAction();
    // As the top of the waste it may take the card that is tapped. None: that card is played as ever.
    virtual BaseUserAction* CreateActionOn(Card& tapped) { return nullptr; }

    // ---- who may take it
    virtual bool CanBeUsedByPropeller() const;
    virtual bool CanBeUsedByAirPlane() const;
    virtual bool CanBeUsedByBooster(RewardType booster) const;
    virtual bool CanBeUsedByPowerUp(RewardType powerUp) const;
    // How much a copter likes it. The trace, if any, tells what the weight is made of.
    virtual int GetPropellerWeight(const List<Card*, 16>& openCards, Card* topPileCard, std::string* trace) const;

    // Does so as soon as nothing lies on it, by its AddAutoAction. Its effects add nothing then.
    virtual bool ActsByItself() const { return false; }
    virtual bool IsRequiredForWin() const { return true; }
    virtual float CardHeight() const { return CardUtil::RegularCardSize.y; }

    std::string Describe() const final;

protected:
    virtual std::string DescribeKind() const = 0;  // what its kind adds to its effects and its cover
    // The rule of its kind.
    virtual bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) { return true; }
    virtual BaseUserAction* CreateDefaultAction();
    RotatedRect CreateRotatedRect() const override;

private:
    List<BaseCardEffect*, 2> _effects;
};
