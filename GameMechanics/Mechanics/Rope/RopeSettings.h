#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

struct RopePointSettings {
    int32_t Id = 0;  // id of the tied card
    ::RopePointPosition RopePointPosition = ::RopePointPosition::LowerCenter;
    RECORD(RopePointSettings, Id, RopePointPosition)
};

struct RopeSettings final : TableElementSettings {
    RopeSettings() { ElementType = TableElementType::Rope; }

    std::vector<RopePointSettings> Points;  // always two
    RECORD_OF_BASE(RopeSettings, TableElementSettings, Points)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<RopeSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void ForEachReferencedId(FunctionRef<void(int32_t& id)> visit) override {
        for (auto& point : Points)
            visit(point.Id);
    }
};
