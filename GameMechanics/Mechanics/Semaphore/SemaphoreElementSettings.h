#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/Data/TableElementSettings.h"

// Which card a ball of yarn waits for.
struct InterceptCondition {
    ::CardFilter CardFilter;
    bool isRandom = false;  // the filter is drawn when the level begins
    RandomCardFilterType randomCardFilterType = RandomCardFilterType::RandomColor;
    bool Active = true;  // until a card has met it
    RECORD(InterceptCondition, CardFilter, isRandom, randomCardFilterType, Active)
};

struct SemaphoreElementSettings final : TableElementSettings {
    SemaphoreElementSettings() { ElementType = TableElementType::Semaphore; }

    std::vector<InterceptCondition> Conditions;
    int32_t CloudsId = 0;  // the cloud that clears
    RECORD_OF_BASE(SemaphoreElementSettings, TableElementSettings, Conditions, CloudsId)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<SemaphoreElementSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void ForEachNamedId(FunctionRef<void(int32_t& id)> visit) override { visit(CloudsId); }
};
