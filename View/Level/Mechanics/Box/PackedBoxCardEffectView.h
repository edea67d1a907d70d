#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class BoxCardEffectView;

// A crate with a ribbon and, on its bow, the sign of the cards that take it off.
class PackedBoxCardEffectView final : public CoverCardEffectView {
public:
    Ref<BoxCardEffectView> boxCardEffectView;
    Ref<CanvasGroup> ribbonBow;  // all that goes
    Ref<AtlasImage> ribbonImage, condition;
    TemplateRef redVfx, blackVfx;  // bits of ribbon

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
