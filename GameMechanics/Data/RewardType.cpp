#include "GameMechanics/Data/RewardType.h"

namespace {
bool IsBetween(RewardType type, int first, int last) {
    auto number = static_cast<int>(type);
    return number >= first && number <= last;
}
}  // namespace

bool IsTimedReward(RewardType type) {
    switch (type) {
        using enum RewardType;
    case LivesUnlimited:
    case CardTreasuryMultiplier:
    case RewardsMultiplier:
    case UndoUnlimited:
    case WildcardUnlimited:
    case TrashCanUnlimited:
    case TransformUnlimited:
    case BroomUnlimited:
    case StartLevelExtraCard:
    case BalloonPowerUpUnlimited:
    case MagnetPowerUpUnlimited:
    case PerfectFitUnlimited:
    case ZeppelinPowerUpUnlimited:
    case PowerUpTimedBundle: return true;
    default: return false;
    }
}

bool IsBooster(RewardType type) { return IsBetween(type, 54, 56) || IsBetween(type, 59, 60) || type == RewardType::BroomUnlimited; }

bool IsPowerUp(RewardType type) { return IsBetween(type, 78, 85); }

bool IsMultiplier(RewardType type) { return type == RewardType::RewardsMultiplier || type == RewardType::StartLevelExtraCard; }

bool IsChest(RewardType type) {
    return type == RewardType::SmallChest || IsBetween(type, 18, 29) || IsBetween(type, 33, 52) || IsBetween(type, 90, 96) ||
           IsBetween(type, 100, 104);
}
