#pragma once

#include "GameMechanics/TableElements/TableElement.h"

#include <vector>

// All elements of a level by id, including those that have left the table, because an undo may bring them back. Every loop over them uses
// the order in which they were added.
class TableController {
public:
    static constexpr float TableWidth = 1080, TableHeight = 1330;

    void AddElement(TableElement& element);  // also puts the element into the table
    TableElement& GetElement(int32_t id) const;  // throws for an unknown id
    TableElement* FindElement(int32_t id) const;
    Card* FindCard(int32_t id) const;

    const std::vector<TableElement*>& AllTableElements() const { return _elements; }
    // Return all elements or cards in play, which means in the table and interactable. The list is a copy.
    List<TableElement*, 16> GetTableElements() const;
    List<Card*, 16> GetTableCards() const;
    bool HasAnyElementLeftOnBoard() const;
    bool HasAnyCardLeftOnBoard() const;
    int MaxSiblingIndexInTable() const;
    // PauseViewUpdates() keeps the views of these elements as they are until ResumeViewUpdates(). Used for elements that a move has
    // uncovered, while the player still sees something on them.
    void PauseViewUpdates(const List<int32_t>& ids) const;
    void ResumeViewUpdates(const List<int32_t>& ids) const;

    // Initialises all elements after the deal, in the order of InitializationOrder().
    void OnTableInitialized();
    static void Initialize(TableElement& element);  // also initialises the effects on a card

    // Returns whether any element or card effect may handle this event. Stays true even if they have left the table.
    bool HasHook(Hook hook) const { return _hooks.Has(hook); }
    void AddHooks(const Hooks& hooks) { _hooks.Add(hooks); }

    // For a solver that undoes moves: removes the newest elements, whose memory is about to be freed.
    size_t Count() const { return _elements.size(); }
    void RemoveElementsSince(size_t count);

private:
    struct Entry {
        int32_t id;
        TableElement* element;
    };

    std::vector<TableElement*> _elements;
    Hooks _hooks;
    std::vector<Entry> _byId;  // sorted by id; new ids are nearly always the highest
};

// Creates ids for elements that are created during play. They are higher than those of the level file.
class TableElementIdGenerator {
public:
    int32_t GenerateNewId() { return ++_cardId; }
    void AddExistingId(int32_t id) { _cardId = id > _cardId ? id : _cardId; }

private:
    int32_t _cardId = 0;
};
