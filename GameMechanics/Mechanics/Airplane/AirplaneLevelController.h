#pragma once

#include "GameMechanics/Controllers/LevelEffectController.h"

class AirplaneCardEffect;
class RunwayCardEffect;

// Manages all planes of a level. Creates the planes of AirplaneSettingsList, and decides after each move in which order the
// planes wait, fly on or leave.
class AirplaneLevelController final : public BaseLevelEffect {
public:
    static constexpr auto Type = LevelEffectType::Airplane;
    using BaseLevelEffect::BaseLevelEffect;

    bool HasActive(AirplaneColor color) const;
    int TotalActivePlanes() const;
    const List<RunwayCardEffect*, 8>& Runways() const { return _runways; }  // including those of cards that have left the table

    std::string Describe() const override;
    void OnTableInitialized() override;
    void OnUndoAction(BaseUndoAction& undo) override;
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

private:
    struct AirplaneColorInfo {
        AirplaneColor Color;
        List<AirplaneCardEffect*, 4> AirplaneCardEffects;
    };

    AirplaneColorInfo& FindOrAddColor(AirplaneColor color);
    void AddAirplane(AirplaneCardEffect& airplane);
    AirplaneCardEffect& CreateAirplane(const AirplaneSettings& settings);
    int GetValidRunways(AirplaneColor color) const;
    void AddNewRunways();

    List<AirplaneColorInfo, 2> _colors;  // in the order in which they first occur in the level
    int32_t _airplanes = 0;
    List<RunwayCardEffect*, 8> _runways;
    size_t _searchedElements = 0;  // number of table elements that AddNewRunways() has already looked at
    size_t _runwaysAtStart = 0, _elementsAtStart = 0;  // _runways.size() and _searchedElements after the deal
};
