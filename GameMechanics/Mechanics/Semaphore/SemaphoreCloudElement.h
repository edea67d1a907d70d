#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

// A cloud that hides cards until played cards have met all conditions of its SemaphoreElement.
class SemaphoreCloudElement final : public TableElement {
public:
    SemaphoreCloudElement(SolitaireEngine& engine, SemaphoreCloudSettings& settings)
        : TableElement(engine, settings),
          SettingsInfo(settings) {}

    SemaphoreCloudSettings& SettingsInfo;

    void UpdateBlockedElementsEffects();  // call this when the cloud has left the table or returned to it

    std::string Describe() const override { return "cloud"; }
};
