#pragma once

#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class GeneratorCardEffect;

// A pail on a card, with the moves that are left and the ice that it will throw.
class GeneratorCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> backImage, frameImage;
    Ref<RowLayout> targetHolder;
    TemplateRef targetRenderer;  // one thing that it throws
    TemplateRef landingVfx;      // where that lands
    Ref<Label> counterLabel;

    void UpdateView() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

    // The pail fades and lets go of so many things, which fly on under that holder.
    std::vector<Ref<SceneObject>> Throw(size_t count, Ref<SceneObject> holder);
    void ShowNothingThrown();

protected:
    GeneratorCardEffect& Generator() const;
    virtual void Dress(AtlasImage& target) {}  // one thing that it throws

private:
    void Fill();
    void Fade(float duration);
};
