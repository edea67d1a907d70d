#include "View/Collection/CollectionPuzzleRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "Utility/Log.h"

COMPONENT(CollectionPuzzleRewardRenderer, XAmountReward, leftBadge, leftLabel)

// Returns the sprite of an album pack. The more pieces it contains, the more precious it looks.
std::string CollectionPuzzleRewardRenderer::FindPicture() const {
    if (Reward.RewardType != RewardType::CollectionPiece)
        return RewardKind::Of(Reward.RewardType).picture;

    if (Reward.Amount <= 2)
        return "collection_pack_common";
    if (Reward.Amount <= 4)
        return "collection_pack_rare";
    if (Reward.Amount <= 6)
        return "collection_pack_epic";
    return "collection_pack_legendary";
}

void CollectionPuzzleRewardRenderer::OnRewardSet() {
    XAmountReward::OnRewardSet();
    picture->SetSprite(FindPicture());
}

void CollectionPuzzleRewardRenderer::ShowRemainingPieces(int32_t pieces) {
    if (Reward.RewardType == RewardType::CollectionPiece)
        picture->SetSprite(FindPicture() + "_open");
    HideAmount();
    leftBadge->SetActive(pieces > 0);
    leftLabel->SetText(Compose(pieces));
}
