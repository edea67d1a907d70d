#pragma once

#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class GeneratorCardEffect;

// A pail on a card. Shows the moves that are left and the ice that it will throw.
class GeneratorCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> backImage, frameImage;
    Ref<RowLayout> targetHolder;
    TemplateRef targetRenderer;  // template of each object that it throws
    TemplateRef landingVfx;  // the effect where such an object lands
    Ref<Label> counterLabel;

    void UpdateView() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

    // Fades the pail out and returns the objects to throw, at most count. Their parent is now the holder.
    std::vector<Ref<SceneObject>> Throw(size_t count, Ref<SceneObject> holder);
    void ShowNothingThrown();

protected:
    GeneratorCardEffect& Generator() const;
    virtual void Dress(AtlasImage& target) {}  // sets the sprite of an object that it throws

private:
    void Fill();
    void Fade(float duration);
};
