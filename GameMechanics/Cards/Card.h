#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseCardEffect;
class CardWithRank;

// Cards that can be tested against a filter.
class IFilterable {
public:
    virtual bool IsMatching(const CardFilter& filter) const = 0;
    virtual CardColor GetCardColor() const = 0;

protected:
    ~IFilterable() = default;
};

// A card of a level, on the table, in the stock or on the waste. It carries effects, says what it may be played onto, and
// which move a tap on it makes.
class Card : public TableElement {
public:
    Card(SolitaireEngine& engine, CardSettingsInfo& settings) : TableElement(engine, settings), SettingsInfo(settings) {}

    CardSettingsInfo& SettingsInfo;
    bool CheckForPowerUpAction = true;
    bool IgnoreBlockingEffect = false;  // reports no blocking effect
    bool IgnoreEffectUpdate = false;    // its effects sleep while a move carries it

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
    void AddEffect(BaseCardEffect* effect);
    void RemoveEffect(CardEffectType type);

    // ---- play
    bool CanPlay() const { return IsInPlay() && IsOpen() && !HasBlockingEffects(); }
    // Whether it may be played onto that card, asking an effect that replaces its play first.
    bool CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects);
    BaseUserAction* CreateAction();

    virtual bool IsRequiredForWin() const { return true; }
    virtual float CardHeight() const { return CardUtil::RegularCardSize.y; }

    void OnInitialized() override;
    void PrepareForUserAction(BaseUserAction& action) override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) override;
    LevelCurrentState CheckWinningCondition() override;

protected:
    // The rule of its kind.
    virtual bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) { return true; }
    virtual BaseUserAction* CreateDefaultAction();
    // Whether this kind uses hooks even without effects.
    virtual bool KindReacts() const { return false; }
    RotatedRect CreateRotatedRect() const override;

private:
    void UpdateReacts();

    List<BaseCardEffect*, 2> _effects;
};
