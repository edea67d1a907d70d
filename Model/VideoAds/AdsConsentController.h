#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Asks the player for consent once per run, and then starts the video ads.
class AdsConsentController : public ActorSingletonPersistent<AdsConsentController> {
private:
    void OnStarted() override { StartRoutine(StartFlow()); }
    Routine StartFlow();
};
