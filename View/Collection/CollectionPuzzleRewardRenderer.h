#pragma once

#include "View/Rewards/RewardRenderer.h"

// A pack of album pieces. The more pieces it contains, the finer it looks.
class CollectionPuzzleRewardRenderer : public XAmountReward {
public:
    Ref<SceneObject> leftBadge;
    Ref<Label> leftLabel;

    void ShowLeft(int32_t pieces);  // shows the pack open, with so many pieces left in it

private:
    void OnRewardSet() override;
    std::string FindPicture() const;
};
