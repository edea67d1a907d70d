#pragma once

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionScrollSettings.h"
#include "GameMechanics/TableElements/Carrier.h"

// A belt with a row of cards that reaches beyond the table. It runs until the nearest card that is left lies where the first
// one began. How far it has run follows from its cards, so no move drives it and no undo takes it back.
class DirectionalScroll : public Carrier {
public:
    DirectionalScroll(SolitaireEngine& engine, DirectionScrollSettings& settings);

    DirectionScrollSettings& SettingsInfo;

    struct Rider {
        Card* card;
        float distance;  // from the belt's end, at the start
    };
    List<Rider, 8> TargetCards;  // the nearest first
    float InitialDistance = 0;   // of the nearest one at the start

    float CurrentNormalDistance() const;  // that it has run
    Vector3 CurrentDistance() const;      // the same on the table: its riders are shown at their position minus this
    Vector3 DistanceTo(const Rider& nearest) const { return _direction * (nearest.distance - InitialDistance); }  // once it is that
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

    Vector2 _direction;  // in which its riders go, reversed
};
