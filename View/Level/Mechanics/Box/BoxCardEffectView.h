#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <optional>

// A crate on a card, with the number of moves until it opens or closes. Its slats hide the card, or lie rolled up around it.
class BoxCardEffectView : public BaseCardEffectView {
public:
    Ref<CanvasGroup> crate;  // contains everything that is drawn
    Ref<AtlasImage> longCurtain, shortCurtain;  // shown while it is closed and while it is open
    Ref<Label> counterView;

    void UpdateView() override;
    void OnShownBooster() override;  // opens the crate, so that the player sees the cards to choose from
    void OnHideBooster() override { _isBoosterMode = false; }
    void OnPropellerAttached() override { ShowCrate(false); }
    void ShowPacked(bool isPacked);  // packed: it has a ribbon, so it looks closed and doesn't show its count

protected:
    virtual void RefreshCard() {}  // called when the face can't be seen, or is about to be seen

private:
    void ShowCrate(bool isShown);
    void ShowLid(bool isOpen, float duration);

    std::optional<bool> _isOpen;  // what was shown last; empty before the first time
    bool _isShown = true;
    bool _isBoosterMode = false;
    bool _isPacked = false;
};
