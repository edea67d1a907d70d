#include "View/Collection/CollectionPuzzleRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "Utility/Log.h"

COMPONENT(CollectionPuzzleRewardRenderer, XAmountReward, leftBadge, leftLabel)

std::string CollectionPuzzleRewardRenderer::FindPicture() const {
    if (Reward.RewardType != RewardType::CollectionPiece)
        return RewardKind::Of(Reward.RewardType).picture;
    return Reward.Amount <= 2   ? "collection_pack_common"
           : Reward.Amount <= 4 ? "collection_pack_rare"
           : Reward.Amount <= 6 ? "collection_pack_epic"
                                : "collection_pack_legendary";
}

void CollectionPuzzleRewardRenderer::OnRewardSet() {
    XAmountReward::OnRewardSet();
    picture->SetSprite(FindPicture());
}

void CollectionPuzzleRewardRenderer::ShowLeft(int32_t pieces) {
    if (Reward.RewardType == RewardType::CollectionPiece)
        picture->SetSprite(FindPicture() + "_open");
    HideAmount();
    leftBadge->SetActive(pieces > 0);
    leftLabel->SetText(Compose(pieces));
}
