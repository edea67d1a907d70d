#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "Server/LiveEvents.h"
#include "Settings/Economy/ChestSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>

namespace {
// Finds everything in the settings of an event that players get at once: a reward, or a list of rewards.
void FindGifts(const Json& settings, std::vector<const Json*>& gifts) {
    auto isReward = [](const Json& json) { return json.IsObject() && json.Find("RewardType"); };
    bool isList = settings.IsArray() && !settings.Items().empty() && isReward(settings.Items().front());
    if (isReward(settings) || isList) {
        gifts.push_back(&settings);
        return;
    }
    for (auto& member : settings.Items())
        FindGifts(member, gifts);
}

int64_t WorthInCoins(const Json& gift) {
    int64_t worth = 0;
    if (gift.IsArray()) {
        for (auto& reward : gift.Items())
            worth += WorthInCoins(reward);
        return worth;
    }
    auto reward = FromJson<Reward>(gift.ToText());
    auto contents = IsChest(reward.RewardType) ? ChestSettings::Instance().GetRewardsForChest(reward.RewardType) : reward.Unpack();
    for (auto& part : contents.empty() ? Rewards{reward} : contents)
        worth += EconomySettings::Instance().GetValueInCost(part);
    return worth;
}
}  // namespace

// Finds gifts of 15000 coins that should have been 1500. The owner may change all values, so this only compares the gifts of an event with
// each other.
TEST(EventGifts, NoneIsWorthMuchMoreThanAllOthersTogether) {
    constexpr size_t FewestToCompare = 3;
    Database database(":memory:");
    for (auto& [event, entries] : LiveEvents(database).Calendar())
        for (size_t entry = 0; entry < entries.size(); ++entry) {
            auto settings = entries[entry].record;
            ReplaceAlbumGifts(settings, /*hasAlbum=*/false);
            std::vector<const Json*> gifts;
            FindGifts(settings, gifts);
            if (gifts.size() < FewestToCompare)
                continue;

            int64_t all = 0;
            for (auto* gift : gifts)
                all += WorthInCoins(*gift);
            for (auto* gift : gifts) {
                int64_t worth = WorthInCoins(*gift);
                EXPECT_LE(worth, 3 * (all - worth))
                    << "events.json: " << event << ": entry " << entry << ": this gift is worth " << worth << " coins, and all others only "
                    << all - worth << ". Has it a digit too many? " << gift->ToText();
            }
        }
}
