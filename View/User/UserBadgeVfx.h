#pragma once

#include "Engine/Particles/Particles.h"

// Sparks in the colours of a badge.
class UserBadgeVfx : public Component {
public:
    Ref<Particles> colorToAddress;

    void SetBadgeId(int32_t badgeId);
};
