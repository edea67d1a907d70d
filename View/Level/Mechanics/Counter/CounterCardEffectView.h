#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// View of a counter effect: an arrow that shows whether the card's rank goes up or down. When the rank changes, the old rank rolls out of
// the card and the new one rolls in.
class CounterCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> arrow, counterValue;

    void UpdateView() override;

private:
    void OnAttached() override;
    void OnDestroyed() override;
    void PutPrintIntoWindow();
    void Roll();
    void EndRoll();

    Ref<SceneObject> _print;  // rank and suit of the card, below a mask that clips what rolls out
    Ref<SceneObject> _oldPrint;  // a copy of the old rank and suit, while it rolls out
    CardRankInfo _shownRank = CardRankInfo::None();
};
