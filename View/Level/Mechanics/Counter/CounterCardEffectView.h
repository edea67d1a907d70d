#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// An arrow that says where the rank goes. When it changes, the old one rolls out of the card and the new one in.
class CounterCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> arrow, counterValue;

    void UpdateView() override;

private:
    void OnAttached() override;
    void OnDestroyed() override;
    void Roll();
    void EndRoll();

    Ref<SceneObject> _print;     // rank and suit of the card, in a window that cuts off what rolls out
    Ref<SceneObject> _oldPrint;  // as it was before
    CardRankInfo _shown = CardRankInfo::None();
};
