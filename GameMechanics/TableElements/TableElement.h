#pragma once

#include "GameMechanics/Data/TableElementSettings.h"
#include "GameMechanics/TableElements/RotatedRect.h"

class BaseUndoAction;
class BaseUserAction;
class Card;
class SolitaireEngine;

enum class LevelCurrentState : int32_t { Continue = 1, Won, Lost };

// Something that lies on the table of a level: a card, or a thing among the cards. The engine calls its hooks at fixed
// moments of a move; an element that has nothing to say there doesn't react and is passed over.
class TableElement {
public:
    TableElement(SolitaireEngine& engine, TableElementSettings& settings) : Id(settings.Id), Controller(engine), _settings(settings) {}
    TableElement(const TableElement&) = delete;
    virtual ~TableElement() = default;

    const int32_t Id;
    SolitaireEngine& Controller;
    int32_t CardIndex = -1;        // drawing order: a higher one lies above
    bool Interactable = true;      // takes part in play
    bool Marked = false;           // some move has taken it as its target already
    bool IgnoreViewUpdates = false;  // a move's own animation is showing it

    TableElementSettings& GetSettings() const { return _settings; }
    TableElementType Type() const { return _settings.ElementType; }
    bool IsOpen() const { return _settings.BlockedBy.empty(); }
    const Vector3& GetPosition() const { return _settings.position; }

    bool InTable() const { return _reportsInTable ? ReportInTable() : _inTable; }
    void SetInTable(bool inTable) { _inTable = inTable; }
    bool IsInPlay() const { return Interactable && InTable(); }

    // Whether the hooks below are worth calling.
    bool Reacts() const { return _reacts; }

    RotatedRect& GetRotatedRect();
    void InvalidateRotatedRect() { _hasRotatedRect = false; }

    virtual Card* AsCard() { return nullptr; }
    const Card* AsCard() const { return const_cast<TableElement*>(this)->AsCard(); }

    virtual int InitializationOrder() const { return 100; }
    virtual void OnInitialized() {}

    // ---- hooks of a move, for those who react

    virtual void PrepareForUserAction(BaseUserAction& action) {}                                // before the logic of a top-level move
    virtual void OnUserAction(BaseUserAction& action) {}                                        // after it
    virtual void OnUndoAction(BaseUndoAction& undo) {}                                          // after the logic of its undo
    virtual void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {}        // what follows by itself
    virtual void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {}
    virtual void OnCardSpawned(Card& card, BaseUserAction& owner) {}
    virtual void OnCardDeSpawned(Card& card, BaseUserAction& owner) {}
    virtual LevelCurrentState CheckWinningCondition() { return LevelCurrentState::Continue; }

protected:
    virtual RotatedRect CreateRotatedRect() const;
    // For elements that are in the table as long as something on them is.
    virtual bool ReportInTable() const { return _inTable; }

    void SetReacts(bool reacts) { _reacts = reacts; }
    void SetReportsInTable() { _reportsInTable = true; }

private:
    TableElementSettings& _settings;
    RotatedRect _rotatedRect;
    bool _hasRotatedRect = false;
    bool _inTable = false;
    bool _reacts = false;
    bool _reportsInTable = false;
};

// What an element or an effect remembers of a move that changed it. Entries are taken back last in, first out, each by
// the undo of its own move.
struct UndoReferenceContainer {
    uint64_t Owner = 0;  // the move's number
};
