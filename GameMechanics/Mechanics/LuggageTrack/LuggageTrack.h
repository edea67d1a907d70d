#pragma once

#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrackSettings.h"
#include "GameMechanics/TableElements/Carrier.h"

// Runs a step with every move of the player, round and round: what it carries off its end comes back at its start. Only cards
// in its window can be played. Its riders are settled at the start, and nothing but a play takes them; a card that takes the place
// of one rides on.
class LuggageTrack final : public Carrier {
public:
    LuggageTrack(SolitaireEngine& engine, LuggageTrackSettings& settings);

    LuggageTrackSettings& SettingsInfo;

    int Steps() const { return _steps; }
    float MovementIncrement() const { return SettingsInfo.Increment(); }
    float CurrentMovement() const;  // how far it has run this time round
    bool IsInsideVisibleTrack(const TableElement& rider) const;  // with its middle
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
    void ForgetCard(Card& card) override { AllElements.Remove(&card); }

private:
    // Along the track, from its end, where a rider's middle was at the start, and how far the rider reaches from there.
    struct Place {
        float middle, reach;
        bool isInRow;  // neither above nor below the window
    };
    Place MakePlace(const TableElement& rider) const;
    const Place& PlaceOf(const TableElement& rider) const;
    float PlaceNow(const Place& start) const;

    Vector2 _direction;  // from its end to its start
    Vector2 _window;     // its middle, as FromEnd says
    std::vector<Place> _places;  // of its first riders
    int _steps = 0;
};

// Boosters, power-ups, copters and planes leave it alone, wherever the track has brought it.
class LuggageTrackCardEffect final : public BaseCardEffect {
public:
    LuggageTrackCardEffect(CardEffectSettings& settings, Card& card, const HidingElement& track)
        : BaseCardEffect(settings, card),
          _track(track) {}

    bool IsBlockingCardAction() const override { return IsActive() && MyCard->InTable() && _track.IsHiding(*MyCard); }
    bool IsHiding() const override { return IsBlockingCardAction(); }
    bool CanBeDeactivatedByPropeller() const override { return false; }
    bool CanBeUsedByAirplane() const override { return false; }
    bool HasVisual() const override { return false; }  // the track fades it
    std::string Describe() const override { return {}; }

private:
    const HidingElement& _track;
};
