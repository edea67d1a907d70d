#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"

// Shows in recordings where the screen is touched.
class DisplayUserClick : public ActorSingletonPersistent<DisplayUserClick> {
private:
    void OnCreated() override;
    void OnUpdate() override;

    Ref<AtlasImage> _marker;
    uint64_t _lastPress = 0;
    int _framesLeft = 0;
};
