#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <optional>

// View of a box, drawn as a crate on a card, with the number of moves until it opens or closes. Its slats cover the card, or lie rolled up
// around it.
class BoxCardEffectView : public BaseCardEffectView {
public:
    Ref<CanvasGroup> crate;  // contains everything that is drawn
    Ref<AtlasImage> longCurtain, shortCurtain;  // the slats of the closed box, and of the open one
    Ref<Label> counterView;

    void UpdateView() override;
    void OnShownBooster() override;  // opens the crate, so that the player sees the cards to choose from
    void OnHideBooster() override { _isBoosterMode = false; }
    void OnPropellerAttached() override { ShowBox(false); }
    void ShowPacked(bool isPacked);  // packed: tied with a ribbon; the box looks closed and doesn't show its count

protected:
    virtual void RefreshCard() {}  // updates the face of the card; called while the face is covered, or before it becomes visible

private:
    void ShowBox(bool isShown);
    void ShowLid(bool isOpen, float duration);

    std::optional<bool> _isOpen;  // whether the box was last shown open; empty before the first time
    bool _isShown = true;
    bool _isBoosterMode = false;
    bool _isPacked = false;
};
