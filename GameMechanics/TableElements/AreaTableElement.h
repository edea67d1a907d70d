#pragma once

#include "GameMechanics/TableElements/CountingElement.h"

// A counting element below a group of cards: it knows those whose middle lies in its rectangle, and is in the table as long
// as one of them is.
class AreaTableElement : public CountingElement {
public:
    AreaTableElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : CountingElement(engine, settings, count) {
        SetReportsInTable();
    }

    const List<Card*, 16>& MyCards() const { return _places.cards; }  // some have left the table

    // Its entry in the level file must come before the cards.
    static bool LiesTooHigh(const TableElementSettings& settings, const LevelSettingsInput& level);

    std::string Describe() const override;
    void OnInitialized() override;
    float GetScrollLevelYPosition() const override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnUndoAction(BaseUndoAction& undo) override;

protected:
    bool ReportInTable() const override;
    bool RectContainsElement(TableElement& element);
    virtual bool Takes(Card&) const { return true; }
    // The next card that joins takes its place in the list.
    void FreePlace(Card& card, BaseUserAction& owner);

private:
    struct Places {
        List<Card*, 16> cards;
        List<int, 2> free;
    };

    void Join(Card& card);

    Places _places;
    UndoLog<Places> _before;
};
