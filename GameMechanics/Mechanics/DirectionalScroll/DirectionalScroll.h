#pragma once

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionScrollSettings.h"
#include "GameMechanics/TableElements/Carrier.h"

// A belt with a row of cards that extends beyond the table. It moves until the nearest card that is left lies where the first one was at
// the start. How far it has moved follows from its cards, so no move changes it and no undo has to restore it.
class DirectionalScroll : public Carrier {
public:
    DirectionalScroll(SolitaireEngine& engine, DirectionScrollSettings& settings);

    DirectionScrollSettings& SettingsInfo;

    struct Rider {
        Card* card;
        float distance;  // from the end of the belt, before it has moved
    };
    List<Rider, 8> TargetCards;  // the nearest one first
    float InitialDistance = 0;   // of the nearest card at the start

    float CurrentNormalDistance() const;  // how far the belt has moved
    Vector3 CurrentDistance() const;      // the same as a vector: its riders are shown at GetPosition() minus this
    // Returns the same vector as it will be once this card is the nearest.
    Vector3 DistanceTo(const Rider& nearest) const { return _direction * (nearest.distance - InitialDistance); }
    Vector3 ShiftOf(const TableElement&) const final { return -CurrentDistance(); }
    bool IsHiding(const Card& card) const override;
    static bool IsInReach(const Vector3& place);

    float GetNormalDistance(const Vector3& position) const;

    std::string Describe() const override;
    int InitializationOrder() const override { return 1; }
    void OnInitialized() override;

protected:
    void AddCard(Card& card) override;
    void ForgetCard(Card& card) override;

private:
    void AddRider(TableElement& element);

    Vector2 _direction;  // against the movement: from the belt's end to its start
};
