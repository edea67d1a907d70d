#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

struct SemaphoreCloudSettings final : TableElementSettings {
    SemaphoreCloudSettings() { ElementType = TableElementType::SemaphoreCloud; }

    List<int32_t> BlockingElements;  // ids of the hidden cards; each also has a SemaphoreCloudHiddenEffect
    RECORD_OF_BASE(SemaphoreCloudSettings, TableElementSettings, BlockingElements)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<SemaphoreCloudSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    // Hides all cards that the cloud touches, including those that lie on it.
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override;
};
