#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

// A cloud that hides cards until its balls of yarn have caught all cards for which they wait.
class SemaphoreCloudElement final : public TableElement {
public:
    SemaphoreCloudElement(SolitaireEngine& engine, SemaphoreCloudSettings& settings)
        : TableElement(engine, settings),
          SettingsInfo(settings) {}

    SemaphoreCloudSettings& SettingsInfo;

    void UpdateBlockedElementsEffects();  // call it when the cloud has come or gone

    std::string Describe() const override { return "cloud"; }
};
