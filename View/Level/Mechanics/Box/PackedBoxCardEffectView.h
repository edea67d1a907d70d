#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class BoxCardEffectView;

// View of a packed box: a crate with a ribbon. The sign on the bow shows which cards remove the ribbon.
class PackedBoxCardEffectView final : public CoverCardEffectView {
public:
    Ref<BoxCardEffectView> boxCardEffectView;
    Ref<CanvasGroup> ribbonBow;  // everything that disappears with the ribbon
    Ref<AtlasImage> ribbonImage, condition;
    TemplateRef redVfx, blackVfx;  // flying pieces of ribbon

    void UpdateView() override;
    void OnPlay() override;
    void OnShownBooster() override;
    void OnHideBooster() override;
    void OnPropellerAttached() override;

private:
    void OnAttached() override;
    void UpdateImage() override {}
    void UpdateCondition();

    bool _isRed = true;
};
