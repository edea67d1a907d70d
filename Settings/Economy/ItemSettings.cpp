#include "Settings/Economy/ItemSettings.h"

namespace {
template <class Item>
const Item* Find(const std::vector<Item>& items, RewardType type) {
    for (auto& item : items)
        if (item.RewardType == type)
            return &item;
    return nullptr;
}

template <class Item>
bool AreAll(const std::vector<Item>& items, bool (*is)(RewardType)) {
    for (auto& item : items)
        if (!is(item.RewardType))
            return false;
    return true;
}
}  // namespace

const BoosterItemSettings* BoosterSettings::GetSettings(RewardType type) const { return Find(Boosters, type); }
std::string BoosterSettings::ValidateSettings() const { return AreAll(Boosters, IsBooster) ? "" : "Invalid reward type set for booster!"; }
const OnePowerUpSettings* PowerUpSettings::GetSettings(RewardType type) const { return Find(PowerUps, type); }
std::string PowerUpSettings::ValidateSettings() const { return AreAll(PowerUps, IsPowerUp) ? "" : "Invalid reward type set for power up!"; }
