#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Mechanics/DirectionalScroll/DirectionScrollSettings.h"

struct FactoryElementSettings final : DirectionScrollSettings {
    FactoryElementSettings() { ElementType = TableElementType::Factory; }

    Vector3 ModulePosition, ModuleSize, ModuleRotation;  // the machine over the belt
    CardEffectSettings ProductSettings;                  // the effect that passing cards get
    RECORD_OF_BASE(FactoryElementSettings, DirectionScrollSettings, ModulePosition, ModuleSize, ModuleRotation, ProductSettings)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<FactoryElementSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void MoveTo(const Place& place) override;
};
