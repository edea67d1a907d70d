#pragma once

#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class GeneratorCardEffect;

// View of a generator, drawn as a pail on its card. Shows how many moves are left until the generator throws its objects, and which objects
// these are.
class GeneratorCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> backImage, frameImage;
    Ref<RowLayout> targetHolder;
    TemplateRef targetRenderer;  // template of an object that the generator throws
    TemplateRef landingVfx;  // the effect where a thrown object lands
    Ref<Label> counterLabel;

    void UpdateView() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

    // Fades out the generator, moves up to `count` of its objects into the holder, and returns them.
    std::vector<Ref<SceneObject>> Throw(size_t count, Ref<SceneObject> holder);
    void ShowNothingThrown();

protected:
    GeneratorCardEffect& Generator() const;
    virtual void SetThrownSprite(AtlasImage& target) {}  // sets the sprite of an object that the generator throws

private:
    void Fill();
    void Fade(float duration);
};
