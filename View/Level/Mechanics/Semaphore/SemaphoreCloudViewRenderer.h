#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "View/Level/Mechanics/Semaphore/FadingElementViewRenderer.h"

// The cloud that hides cards until all balls of yarn have caught theirs.
class SemaphoreCloudViewRenderer final : public FadingElementViewRenderer<SemaphoreCloudElement> {
public:
    void Initialize() override { Object().SetSize(Data->SettingsInfo.Size); }
};
