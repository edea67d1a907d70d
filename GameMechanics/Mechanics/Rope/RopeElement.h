#pragma once

#include "GameMechanics/Mechanics/Rope/RopeSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

// A rope between two cards. Cards that hang together by ropes are played together, once all of them can be played.
class RopeElement final : public TableElement {
public:
    RopeElement(SolitaireEngine& engine, RopeSettings& settings);

    RopeSettings& SettingsInfo;

    using Group = List<Card*, 8>;
    // All cards that hang together with this one, itself first; also those that have left the table.
    static Group FindGroup(Card& card);

    bool ShouldBeShown() const;  // both of its cards are there
    void ChangeOwner(const Card& before, const Card& now);

    std::string Describe() const override;
    void OnInitialized() override;
};
