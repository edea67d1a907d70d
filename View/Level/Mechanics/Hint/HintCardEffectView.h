#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A glow behind the card that a hint recommends. Show and hide it with the static functions. The card may lie on the table or in the stock.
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
