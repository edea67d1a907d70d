#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

class AirplaneLevelController;

// Marks a card as a runway for planes of some colours. The effect doesn't block the card. It is deactivated when the last plane of these
// colours leaves the level from this card.
class RunwayCardEffect final : public BaseCardEffect {
public:
    RunwayCardEffect(CardEffectSettings& settings, Card& card);

    static RunwayCardEffect* Find(const Card& card) { return static_cast<RunwayCardEffect*>(card.GetEffect(CardEffectType::Runway)); }

    const std::vector<AirplaneColor>& Colors() const { return MySettings.AirplaneColorsList->AirplaneColors; }
    bool Accepts(AirplaneColor color) const { return MySettings.AirplaneColorsList->Accepts(color); }
    bool IsWaitingFor(AirplaneColor color) const;  // true if there still is a plane of this colour
    bool HasTargetAirplanes() const;

    bool IsActive() const override { return MyCard->InTable() && MyCard->IsOpen(); }
    std::string Describe() const override { return {}; }
    int GoalCount() const override { return MyCard->InTable() && HasTargetAirplanes(); }
    bool CanBeDeactivatedByPropeller() const override { return true; }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    const AirplaneLevelController* _airplaneLevelController;  // null in a level without planes
};
