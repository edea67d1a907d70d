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

ENUM(LevelCurrentState, int32_t, Continue = 1, Won = 2, Lost = 3)

// Everything that lies on the table of a level: a card, or something among the cards such as a belt or a box. The engine
// calls its event functions (see Hooks).
class TableElement {
public:
    TableElement(SolitaireEngine& engine, TableElementSettings& settings) : Id(settings.Id), Controller(engine), _settings(settings) {}
    TableElement(const TableElement&) = delete;
    virtual ~TableElement() = default;

    const int32_t Id;
    SolitaireEngine& Controller;
    int32_t CardIndex = -1;          // drawing order: higher numbers lie on top
    bool Interactable = true;        // false: not part of play, for example a rope
    bool Marked = false;             // already the target of a move: other moves must not choose it
    bool IgnoreViewUpdates = false;  // true while a move animates the element: its view isn't updated then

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

    // Returns the element's state as text, without its position: everything that a move can change and an undo has to restore. If all
    // elements of two runs return the same texts, both runs must continue in the same way.
    virtual std::string Describe() const = 0;

    virtual int InitializationOrder() const { return 100; }
    virtual void OnInitialized() {}  // called once, after the deal

    // ---- Queries
    virtual bool IgnoreForWinCondition() const { return false; }  // true: the player needn't remove it
    virtual int GoalCount() const { return 1; }
    // A tall table scrolls down to its lowest element. To find the lowest one, the elements are compared by this y position.
    virtual float GetScrollLevelYPosition() const { return GetPosition().y; }

    // ---- Events (see Hooks)
    virtual void PrepareForUserAction(BaseUserAction& action) {}  // before the logic of a top-level move
    virtual void OnUserAction(BaseUserAction& action) {}          // after the logic of the move
    virtual void OnUndoAction(BaseUndoAction& undo) {}            // a move and all its follow-up moves were undone
    virtual void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {}  // adds follow-up moves
    // Like AddAutoAction(), but called after it, and for every move that has changed something, including follow-up moves.
    virtual void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {}
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual void OnCardSpawned(Card& card, BaseUserAction& owner) {}
    virtual void OnCardDeSpawned(Card& card, BaseUserAction& owner) {}
    virtual void OnBuyWildcard(BuyWildcardAction& action) {}
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }

    // OwnHooks() returns the events that the element's class handles, EffectHooks() the events that the effects on a card handle.
    const Hooks& OwnHooks() const { return _hooks; }
    const Hooks& EffectHooks() const { return _effectHooks; }
    // Called once by SolitaireEngine::Make().
    template <class T>
    void FindHooks() {
        using Base = TableElement;
        _hooks.AddIfOverridden(Hook::PrepareForUserAction, &T::PrepareForUserAction, &Base::PrepareForUserAction);
        _hooks.AddIfOverridden(Hook::OnUserAction, &T::OnUserAction, &Base::OnUserAction);
        _hooks.AddIfOverridden(Hook::OnUndoAction, &T::OnUndoAction, &Base::OnUndoAction);
        _hooks.AddIfOverridden(Hook::AddAutoActions, &T::AddAutoAction, &Base::AddAutoAction);
        _hooks.AddIfOverridden(Hook::OnCardForcedRemovedFromTable, &T::OnCardForcedRemovedFromTable, &Base::OnCardForcedRemovedFromTable);
        _hooks.AddIfOverridden(Hook::OnCardSpawned, &T::OnCardSpawned, &Base::OnCardSpawned);
        _hooks.AddIfOverridden(Hook::OnCardDeSpawned, &T::OnCardDeSpawned, &Base::OnCardDeSpawned);
        _hooks.AddIfOverridden(Hook::OnBuyWildcard, &T::OnBuyWildcard, &Base::OnBuyWildcard);
        _hooks.AddIfOverridden(Hook::AddLastActions, &T::AddLastAction, &Base::AddLastAction);
        _hooks.AddIfOverridden(Hook::CheckWinningCondition, &T::CheckWinningCondition, &Base::CheckWinningCondition);
    }

protected:
    virtual RotatedRect CreateRotatedRect() const;
    // Override this for an element that stays in the table as long as something on it does, and call
    // SetReportsInTable() in the constructor.
    virtual bool ReportInTable() const { return _inTable; }
    void SetReportsInTable() { _reportsInTable = true; }

    Hooks _effectHooks;  // of all effects on a card

private:
    TableElementSettings& _settings;
    RotatedRect _rotatedRect;
    Hooks _hooks;
    bool _hasRotatedRect = false;
    bool _inTable = false;
    bool _reportsInTable = false;
};
