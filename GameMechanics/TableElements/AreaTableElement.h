#pragma once

#include "GameMechanics/TableElements/CountingElement.h"

// A table element that counts moves and lies below a group of cards. All cards whose centre lies in its rectangle belong to it. The
// element leaves the table with the last of these cards.
class AreaTableElement : public CountingElement {
public:
    AreaTableElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : CountingElement(engine, settings, count) {
        SetReportsInTable();
    }

    const List<Card*, 16>& MyCards() const { return _places.cards; }  // including those that have left the table

    // Returns whether the element comes too late in the level file. It must come before the cards, to lie below them.
    static bool LiesTooHigh(const TableElementSettings& settings, const LevelSettingsInput& level);

    std::string Describe() const override;
    void OnInitialized() override;
    float GetScrollLevelYPosition() const override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnUndoAction(BaseUndoAction& undo) override;

protected:
    bool ReportInTable() const override;
    bool RectContainsElement(TableElement& element);
    virtual bool Accepts(Card&) const { return true; }
    // Lets the next card that joins take this card's place in the list.
    void ReleasePlace(Card& card, BaseUserAction& owner);

private:
    struct Places {
        List<Card*, 16> cards;
        List<int, 2> free;
    };

    void Join(Card& card);

    Places _places;
    UndoLog<Places> _undoLog;
};
