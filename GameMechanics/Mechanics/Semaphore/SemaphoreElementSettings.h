#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/Data/TableElementSettings.h"

// A condition of a semaphore: which card it catches.
struct InterceptCondition {
    ::CardFilter CardFilter;
    bool isRandom = false;  // the filter is chosen when the level starts
    RandomCardFilterType randomCardFilterType = RandomCardFilterType::RandomColor;
    bool Active = true;  // false once a card has met the condition
    RECORD(InterceptCondition, CardFilter, isRandom, randomCardFilterType, Active)
};

struct SemaphoreElementSettings final : TableElementSettings {
    SemaphoreElementSettings() { ElementType = TableElementType::Semaphore; }

    std::vector<InterceptCondition> Conditions;
    int32_t CloudsId = 0;  // id of the cloud that disappears
    RECORD_OF_BASE(SemaphoreElementSettings, TableElementSettings, Conditions, CloudsId)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<SemaphoreElementSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void ForEachReferencedId(FunctionRef<void(int32_t& id)> visit) override { visit(CloudsId); }
};
