#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A glow behind a card that the player should see. Whoever gives a hint shows and hides it here, wherever the card lies.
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
