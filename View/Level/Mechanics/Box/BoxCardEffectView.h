#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <optional>

// A crate: slats that hide the card, or lie rolled up around it, and the moves until they change.
class BoxCardEffectView : public BaseCardEffectView {
public:
    Ref<CanvasGroup> crate;                      // all of it
    Ref<AtlasImage> longCurtain, shortCurtain;  // closed and open
    Ref<Label> counterView;

    void UpdateView() override;
    void OnShownBooster() override;  // one sees what one picks
    void OnHideBooster() override { _isBoosterMode = false; }
    void OnPropellerAttached() override { ShowCrate(false); }
    void ShowPacked(bool isPacked);  // under a ribbon it is closed, and its count is not to be seen

protected:
    virtual void RefreshCard() {}  // whose face can't be seen now, or is about to be

private:
    void ShowCrate(bool isShown);
    void ShowLid(bool isOpen, float duration);

    std::optional<bool> _isOpen;  // as it was drawn last; none before the first time
    bool _isShown = true;
    bool _isBoosterMode = false;
    bool _isPacked = false;
};
