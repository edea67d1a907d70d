#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"

// Marks where the screen is touched, for screen recordings. Switched on by GeneralSettings::shouldDisplayClick.
class DisplayUserClick : public ActorSingletonPersistent<DisplayUserClick> {
private:
    void OnCreated() override;
    void OnUpdate() override;

    Ref<AtlasImage> _marker;
    uint64_t _lastPressFrame = 0;
    int _framesLeft = 0;
};
