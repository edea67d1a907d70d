#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Asks once a run what the player agrees to, and starts the videos.
class AdsConsentController : public ActorSingletonPersistent<AdsConsentController> {
private:
    void OnStarted() override { StartRoutine(StartFlow()); }
    Routine StartFlow();
};
