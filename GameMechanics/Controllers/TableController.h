#pragma once

#include "GameMechanics/TableElements/TableElement.h"

#include <vector>

// All elements of a level by id, also those that have left the table: an undo may bring them back. Every walk goes in the
// order in which they were added.
class TableController {
public:
    static constexpr float TableWidth = 1080, TableHeight = 1330;

    void AddElement(TableElement& element);  // and marks it in the table
    TableElement& GetElement(int32_t id) const;  // throws for an unknown id
    TableElement* FindElement(int32_t id) const;
    Card* FindCard(int32_t id) const;

    const std::vector<TableElement*>& AllTableElements() const { return _elements; }
    // Copies of what is in play: in the table and interactable.
    List<TableElement*, 16> GetTableElements() const;
    List<Card*, 16> GetTableCards() const;
    bool HasAnyElementLeftOnBoard() const;
    bool HasAnyCardLeftOnBoard() const;
    int MaxSiblingIndexInTable() const;
    // What a move has uncovered looks as before until that is seen.
    void HoldLooks(const List<int32_t>& ids) const;
    void ReleaseLooks(const List<int32_t>& ids) const;

    // After the deal: all elements in the order of their initialisation.
    void OnTableInitialized();
    static void Initialize(TableElement& element);  // with its effects

    // Whether any element or effect may have something to say there. It stays known when they have gone.
    bool HasHook(Hook hook) const { return _hooks.Has(hook); }
    void NoteHooks(const Hooks& hooks) { _hooks.Add(hooks); }

    // For a solver that steps back: the newest elements go with the memory they lie in.
    size_t Count() const { return _elements.size(); }
    void ForgetSince(size_t count);

private:
    struct Entry {
        int32_t id;
        TableElement* element;
    };

    std::vector<TableElement*> _elements;
    Hooks _hooks;
    std::vector<Entry> _byId;  // sorted: new ids are nearly always the highest
};

// Ids for elements that are made during play, above all those of the level file.
class TableElementIdGenerator {
public:
    int32_t GenerateNewId() { return ++_cardId; }
    void AddExistingId(int32_t id) { _cardId = id > _cardId ? id : _cardId; }

private:
    int32_t _cardId = 0;
};
