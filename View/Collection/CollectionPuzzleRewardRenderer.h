#pragma once

#include "View/Rewards/RewardRenderer.h"

// A bag of album pieces, the finer the more there are in it.
class CollectionPuzzleRewardRenderer : public XAmountReward {
public:
    Ref<SceneObject> leftBadge;
    Ref<Label> leftLabel;

    void ShowLeft(int32_t pieces);  // torn open: so many are still in it

private:
    void OnRewardSet() override;
    std::string FindPicture() const;
};
