#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Particles/Particles.h"

// The soup pot, which looks different on each page of the recipe book.
class HappyMealPotController : public Component {
public:
    Ref<AtlasImage> imgLid, imgPotSkin;
    Ref<SceneObject> potHolder, potInput;  // potInput: where jars fly in and gifts come out
    Ref<Particles> vfxSteam;

    void SetSkin(int stageIndex);
    void OpenLid();
    void CloseLid();
    void StartSmoke();
    void StopSmoke() { vfxSteam->Stop(); }
    Routine StartChangeAnimation(int newStageIndex);  // moves the pot out to the right, and the next one in from the left

private:
    void OnCreated() override;

    Vector3 _lidStart;
};
