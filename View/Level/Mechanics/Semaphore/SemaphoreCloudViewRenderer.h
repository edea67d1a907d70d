#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "View/Level/Mechanics/Semaphore/FadingElementViewRenderer.h"

// View of the cloud that hides cards until the balls of yarn of a Semaphore have caught all their cards.
class SemaphoreCloudViewRenderer final : public FadingElementViewRenderer<SemaphoreCloudElement> {
public:
    void Initialize() override { Object().SetSize(Data->SettingsInfo.Size); }
};
