#pragma once

#include "GameMechanics/TableElements/HidingElement.h"

// A table element that moves other elements, its riders. An example is a belt. GetPosition() of a rider always returns where
// the rider started. ShiftOf() returns how far from that position the screen shows the rider. The carrier stays in the table as
// long as a rider is in play.
class Carrier : public HidingElement {
public:
    Carrier(SolitaireEngine& engine, TableElementSettings& settings, CardEffectType hides) : HidingElement(engine, settings, hides) {
        SetReportsInTable();
    }

    List<TableElement*, 8> AllElements;  // its riders: cards and others

    virtual Vector3 ShiftOf(const TableElement& rider) const = 0;

protected:
    // Carriers can't carry each other, or each would wait forever for the other to leave the table.
    static bool MayRide(const TableElement& element) { return !element.GetSettings().IsCarrier(); }

    bool ReportInTable() const override {
        for (auto* rider : AllElements)
            if (rider->IsInPlay())  // not InTable(): a rope never leaves the table
                return true;
        return false;
    }
};
