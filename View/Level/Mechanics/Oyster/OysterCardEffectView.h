#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// View of an Oyster effect: ivy that grows around the card, tendril by tendril, until a lock closes it.
class OysterCardEffectView final : public CoverCardEffectView {
public:
    std::vector<Ref<AtlasImage>> ivyImages;  // in the order in which they grow
    Ref<AtlasImage> shellImage, conditionImage;  // the lock, and the sign on it
    TemplateRef ivyDestroyVfx;

    void UpdateView() override;
    void OnFaceUp() override {}
    void OnFaceDown() override {}
    void OnPlay() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

private:
    void OnAttached() override;
    void UpdateImage() override {}

    bool _isFirstUpdate = true;
};
