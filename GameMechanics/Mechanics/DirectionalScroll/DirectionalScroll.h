#pragma once

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionScrollSettings.h"
#include "GameMechanics/TableElements/Carrier.h"

// A belt with a row of cards that extends beyond the table. When the first card of the row has left, the belt moves until the next card
// lies at its place. How far the belt has moved is calculated from the cards that are left, so no undo has to restore it.
class DirectionalScroll : public Carrier {
public:
    DirectionalScroll(SolitaireEngine& engine, DirectionScrollSettings& settings);

    DirectionScrollSettings& SettingsInfo;

    struct CardOnBelt {
        Card* card;
        float distance;  // from the end of the belt, as if the belt hadn't moved
    };
    List<CardOnBelt, 8> TargetCards;  // sorted by distance
    float InitialDistance = 0;   // the distance of the first card at the start of the level

    float CurrentNormalDistance() const;  // how far the belt has moved
    Vector3 CurrentDistance() const;      // the same as a vector: cards on the belt are shown at GetPosition() minus this vector
    // Returns what CurrentDistance() will be once the given card is the first one left.
    Vector3 DistanceTo(const CardOnBelt& nearest) const { return _direction * (nearest.distance - InitialDistance); }
    Vector3 ShiftOf(const TableElement&) const final { return -CurrentDistance(); }
    bool IsHiding(const Card& card) const override;
    static bool IsInReach(const Vector3& place);

    float GetNormalDistance(const Vector3& position) const;

    std::string Describe() const override;
    int InitializationOrder() const override { return 1; }
    void OnInitialized() override;

protected:
    void AddCard(Card& card) override;
    void RemoveCard(Card& card) override;

private:
    void AddToBelt(TableElement& element);

    Vector2 _direction;  // against the movement: from the belt's end to its start
};
