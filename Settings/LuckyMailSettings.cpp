#include "Settings/LuckyMailSettings.h"

#include "GameMechanics/Data/RewardType.h"
#include "Utility/Log.h"

#include <algorithm>
#include <set>

static bool EndsRun(const LuckyMailLevelReward& letter) { return letter.Reward.RewardType == RewardType::LuckyDrawFail; }

// A bonus level has no letter that ends the run.
bool LuckyMailLevel::IsBonus() const { return !Rewards.empty() && std::none_of(Rewards.begin(), Rewards.end(), EndsRun); }

// In Lucky Mail, the player opens one of several letters in each round. Checks the letters for all rounds of a run.
static std::string FindFault(const LuckyMailConfig& config) {
    if (config.levels.empty())
        return Compose("Run ", config.ConfigOrder, " has no letters!");

    for (size_t level = 0; level < config.levels.size(); ++level) {
        auto& letters = config.levels[level].Rewards;
        auto where = Compose(" in Level ", level, " for config ", config.ConfigOrder);
        if (letters.size() < 4)
            return Compose("Fewer than four letters", where);

        std::set<RewardType> types;
        for (auto& letter : letters) {
            bool isValid = letter.Probability > 0 && (EndsRun(letter) || letter.Reward.IsValid());
            if (!isValid)
                return Compose("Not Valid! ", ToJson(letter), where);
            bool isNewType = types.insert(letter.Reward.RewardType).second;
            if (!isNewType)
                return Compose("Duplicate reward type ", letter.Reward.RewardType, where);
        }
    }
    return "";
}

// Each config contains the letters of one run, a game of several rounds.
std::string LuckyMailSettings::ValidateSettings() const {
    if (configs.empty())
        return "There are no letters!";
    for (size_t i = 0; i < configs.size(); ++i)
        if (configs[i].ConfigOrder != static_cast<int32_t>(i) + 1)
            return "The runs don't count up from 1!";

    for (auto& config : configs) {
        auto fault = FindFault(config);
        if (!fault.empty())
            return fault;
    }
    return FindFault(tutorialConfig);
}
