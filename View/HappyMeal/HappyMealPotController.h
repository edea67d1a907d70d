#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Particles/Particles.h"

// The soup pot, with another cover for each page.
class HappyMealPotController : public Component {
public:
    Ref<AtlasImage> imgLid, imgPotSkin;
    Ref<SceneObject> potHolder, potInput;  // jars fly in, gifts come out
    Ref<Particles> vfxSteam;

    void SetSkin(int stageIndex);
    void OpenLid();
    void CloseLid();
    void StartSmoke();
    void StopSmoke() { vfxSteam->Stop(); }
    Routine StartChangeAnimation(int newStageIndex);  // out to the right, and the next one in from the left

private:
    void OnCreated() override;

    Vector3 _lidStart;
};
