#pragma once

#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrackSettings.h"
#include "GameMechanics/TableElements/Carrier.h"

// A belt that moves in a circle, by a step with every move of the player. Elements that leave at its end come back at its start. Only
// cards in its window can be played. The elements on the belt, its riders, are determined when the level starts, and only leave it when
// they are played. A card that replaces a rider takes its place on the belt.
class LuggageTrack final : public Carrier {
public:
    LuggageTrack(SolitaireEngine& engine, LuggageTrackSettings& settings);

    LuggageTrackSettings& SettingsInfo;

    int Steps() const { return _steps; }
    float MovementIncrement() const { return SettingsInfo.Increment(); }
    float CurrentMovement() const;  // how far the belt has moved in this round
    bool IsInsideVisibleTrack(const TableElement& rider) const;  // true if its centre is in the window
    bool IsPartiallyVisible(const TableElement& rider) const;
    Vector3 ShiftOf(const TableElement& rider) const override;
    bool IsHiding(const Card& card) const override { return !IsInsideVisibleTrack(card); }

    void Step() { ++_steps; }
    void StepBack() { --_steps; }

    std::string Describe() const override;
    void OnInitialized() override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    void AddCard(Card& card) override;
    void RemoveCard(Card& card) override { AllElements.Remove(&card); }

private:
    // Where a rider was at the start: the distance of its centre from the end of the track, and half of its length along the track.
    struct Place {
        float centre, halfLength;
        bool isInRow;  // false: above or below the window
    };
    Place CalculatePlace(const TableElement& rider) const;
    const Place& StartPlaceOf(const TableElement& rider) const;
    float CurrentPositionOf(const Place& start) const;

    Vector2 _direction;  // from the end of the track to its start
    Vector2 _window;     // centre of the window, in the coordinates of ToTrackPosition()
    std::vector<Place> _places;  // of the riders at the start, in the order of AllElements
    int _steps = 0;
};

// The effect on each card of a LuggageTrack. Hides the card outside the window. Boosters, power-ups, copters and planes can't take the
// card, even inside the window.
class LuggageTrackCardEffect final : public BaseCardEffect {
public:
    LuggageTrackCardEffect(CardEffectSettings& settings, Card& card, const HidingElement& track)
        : BaseCardEffect(settings, card),
          _track(track) {}

    bool IsBlockingCardAction() const override { return IsActive() && MyCard->InTable() && _track.IsHiding(*MyCard); }
    bool IsHiding() const override { return IsBlockingCardAction(); }
    bool CanBeDeactivatedByPropeller() const override { return false; }
    bool CanBeUsedByAirplane() const override { return false; }
    bool HasVisual() const override { return false; }  // the view of the track fades the card
    std::string Describe() const override { return {}; }

private:
    const HidingElement& _track;
};
