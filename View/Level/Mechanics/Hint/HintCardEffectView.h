#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A glow behind a card, to which a hint draws the player's attention. Show and hide it with the static functions; the card may be anywhere.
class HintCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> hintImage;

    static void AddOrReactivateHint(Card& card, ::CardViewRenderer& view);
    static void DeactivateHint(Card& card, LevelViewController& level);

    void UpdateView() override;
    void OnShownBooster() override { Object().SetActive(false); }
    void OnHideBooster() override { UpdateView(); }

private:
    void OnAttached() override;
    void Pulse();
};
