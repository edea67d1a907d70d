#pragma once

#include "GameMechanics/TableElements/HidingElement.h"

// An element that carries others along its strip. Its riders keep their place in the level, so GetPosition() says where they
// started; on the screen they are as far from there as the carrier says. It is in the table as long as one of them is.
class Carrier : public HidingElement {
public:
    Carrier(SolitaireEngine& engine, TableElementSettings& settings, CardEffectType hides) : HidingElement(engine, settings, hides) {
        SetReportsInTable();
    }

    List<TableElement*, 8> AllElements;  // its riders, cards or not

    virtual Vector3 ShiftOf(const TableElement& rider) const = 0;

protected:
    // Two that carried each other would wait for each other for ever.
    static bool MayRide(const TableElement& element) { return !element.GetSettings().IsCarrier(); }

    bool ReportInTable() const override {
        for (auto* rider : AllElements)
            if (rider->IsInPlay())  // a rope lies there for ever
                return true;
        return false;
    }
};
