#pragma once

#include "View/Rewards/RewardRenderer.h"

// A pack of album pieces. The more pieces the pack contains, the more precious it looks.
class CollectionPuzzleRewardRenderer : public XAmountReward {
public:
    Ref<SceneObject> leftBadge;
    Ref<Label> leftLabel;

    void ShowRemainingPieces(int32_t pieces);  // shows an open pack that still contains this number of pieces

private:
    void OnRewardSet() override;
    std::string FindPicture() const;
};
