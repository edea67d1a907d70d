#pragma once

#include "GameMechanics/Controllers/LevelEffectController.h"

class AirplaneCardEffect;
class RunwayCardEffect;

// All planes of a level. It brings some of them itself, and after every move lets each wait, fly on or leave.
class AirplaneLevelController final : public BaseLevelEffect {
public:
    static constexpr auto Type = LevelEffectType::Airplane;
    using BaseLevelEffect::BaseLevelEffect;

    bool HasActive(AirplaneColor color) const;
    int TotalActivePlanes() const;
    const List<RunwayCardEffect*, 8>& Runways() const { return _runways; }  // also of cards that have left the table

    std::string Describe() const override;
    void OnTableInitialized() override;
    void OnUndoAction(BaseUndoAction& undo) override;
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

private:
    struct AirplaneColorInfo {
        AirplaneColor Color;
        List<AirplaneCardEffect*, 4> AirplaneCardEffects;
    };

    AirplaneColorInfo& InfoOf(AirplaneColor color);
    void AddAirplane(AirplaneCardEffect& airplane);
    AirplaneCardEffect& MakeAirplane(const AirplaneSettings& settings);
    int GetValidRunways(AirplaneColor color) const;
    void FindNewRunways();

    List<AirplaneColorInfo, 2> _colors;  // in the order in which they were first seen
    int32_t _airplanes = 0;
    List<RunwayCardEffect*, 8> _runways;
    size_t _known = 0;  // elements of the table among which they have been looked for
    size_t _runwaysAtStart = 0, _elementsAtStart = 0;
};
