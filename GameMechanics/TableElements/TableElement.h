#pragma once

#include "GameMechanics/Data/TableElementSettings.h"
#include "GameMechanics/Hooks.h"
#include "GameMechanics/TableElements/RotatedRect.h"

#include <string>

class BaseUndoAction;
class BaseUserAction;
class BuyWildcardAction;
class Card;
class SolitaireEngine;

ENUM(LevelCurrentState, int32_t, Continue = 1, Won, Lost)

// Something that lies on the table of a level: a card, or a thing among the cards. The engine tells it at fixed moments
// what happens.
class TableElement {
public:
    TableElement(SolitaireEngine& engine, TableElementSettings& settings) : Id(settings.Id), Controller(engine), _settings(settings) {}
    TableElement(const TableElement&) = delete;
    virtual ~TableElement() = default;

    const int32_t Id;
    SolitaireEngine& Controller;
    int32_t CardIndex = -1;          // drawing order: a higher one lies above
    bool Interactable = true;        // takes part in play
    bool Marked = false;             // some move has taken it as its target already
    bool IgnoreViewUpdates = false;  // a move's own animation is showing it

    TableElementSettings& GetSettings() const { return _settings; }
    TableElementType Type() const { return _settings.ElementType; }
    bool IsOpen() const { return _settings.BlockedBy.empty(); }
    const Vector3& GetPosition() const { return _settings.position; }

    bool InTable() const { return _reportsInTable ? ReportInTable() : _inTable; }
    void SetInTable(bool inTable) { _inTable = inTable; }
    bool IsInPlay() const { return Interactable && InTable(); }

    RotatedRect& GetRotatedRect();
    void InvalidateRotatedRect() { _hasRotatedRect = false; }

    virtual Card* AsCard() { return nullptr; }
    const Card* AsCard() const { return const_cast<TableElement*>(this)->AsCard(); }

    // Its state in words, without its place: all that a move can change and an undo has to bring back. Two runs whose
    // elements say the same must go on in the same way.
    virtual std::string Describe() const = 0;

    virtual int InitializationOrder() const { return 100; }
    virtual void OnInitialized() {}  // once, after the deal

    // ---- questions
    virtual bool IgnoreForWinCondition() const { return false; }  // nobody has to play it away
    virtual int GoalCount() const { return 1; }
    // How high the table must be scrolled for it.
    virtual float GetScrollLevelYPosition() const { return GetPosition().y; }

    // ---- what happens (see Hooks)
    virtual void PrepareForUserAction(BaseUserAction& action) {}  // before the logic of a top-level move
    virtual void OnUserAction(BaseUserAction& action) {}          // after it
    virtual void OnUndoAction(BaseUndoAction& undo) {}            // a move has been taken back with all that followed
    virtual void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {}  // what follows by itself
    // The same, but asked last, and in every move that has changed something: also in those that follow from others.
    virtual void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {}
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual void OnCardSpawned(Card& card, BaseUserAction& owner) {}
    virtual void OnCardDeSpawned(Card& card, BaseUserAction& owner) {}
    virtual void OnBuyWildcard(BuyWildcardAction& action) {}
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }

    // Of its own class; those of a card's effects are kept apart.
    const Hooks& OwnHooks() const { return _hooks; }
    const Hooks& EffectHooks() const { return _effectHooks; }
    // Called once by whoever makes it.
    template <class T>
    void FindHooks() {
        using Base = TableElement;
        _hooks.Find(Hook::PrepareForUserAction, &T::PrepareForUserAction, &Base::PrepareForUserAction);
        _hooks.Find(Hook::OnUserAction, &T::OnUserAction, &Base::OnUserAction);
        _hooks.Find(Hook::OnUndoAction, &T::OnUndoAction, &Base::OnUndoAction);
        _hooks.Find(Hook::AddAutoActions, &T::AddAutoAction, &Base::AddAutoAction);
        _hooks.Find(Hook::OnCardForcedRemovedFromTable, &T::OnCardForcedRemovedFromTable, &Base::OnCardForcedRemovedFromTable);
        _hooks.Find(Hook::OnCardSpawned, &T::OnCardSpawned, &Base::OnCardSpawned);
        _hooks.Find(Hook::OnCardDeSpawned, &T::OnCardDeSpawned, &Base::OnCardDeSpawned);
        _hooks.Find(Hook::OnBuyWildcard, &T::OnBuyWildcard, &Base::OnBuyWildcard);
        _hooks.Find(Hook::AddLastActions, &T::AddLastAction, &Base::AddLastAction);
        _hooks.Find(Hook::CheckWinningCondition, &T::CheckWinningCondition, &Base::CheckWinningCondition);
    }

protected:
    virtual RotatedRect CreateRotatedRect() const;
    // For elements that are in the table as long as something on them is.
    virtual bool ReportInTable() const { return _inTable; }
    void SetReportsInTable() { _reportsInTable = true; }

    Hooks _effectHooks;  // of all effects on a card together

private:
    TableElementSettings& _settings;
    RotatedRect _rotatedRect;
    Hooks _hooks;
    bool _hasRotatedRect = false;
    bool _inTable = false;
    bool _reportsInTable = false;
};
