#pragma once

#include "GameMechanics/Mechanics/Rope/RopeSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

// A rope between two cards. Cards that are connected by ropes are played together, once all of them can be played.
class RopeElement final : public TableElement {
public:
    RopeElement(SolitaireEngine& engine, RopeSettings& settings);

    RopeSettings& SettingsInfo;

    using Group = List<Card*, 8>;
    // Returns all cards that ropes connect with the given card, starting with the card itself. Includes cards
    // that have left the table.
    static Group FindGroup(Card& card);

    bool ShouldBeShown() const;  // true if both of its cards are in the table
    void ChangeOwner(const Card& before, const Card& now);

    std::string Describe() const override;
    void OnInitialized() override;
};
