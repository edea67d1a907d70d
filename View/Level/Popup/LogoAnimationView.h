#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Particles/Particles.h"

// The main part of the win animation: a lantern lights up in an embroidery hoop.
class LogoAnimationView : public Component {
public:
    Ref<Graphic> myImage;  // dims the table
    Ref<AtlasImage> stitch;  // runs once around the hoop
    std::vector<Ref<Particles>> particleEffects;
    Ref<ClipPlayer> animator;
    std::string animationClip;

    Routine Animate();
    float Length() const { return animator->Length(animationClip); }  // in seconds
};
