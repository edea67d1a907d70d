#include "Settings/Economy/FamilySettings.h"

#include "GameMechanics/Data/RewardType.h"
#include "Utility/Log.h"
#include "Utility/Words.h"

#include <algorithm>
#include <set>

std::string FamilyCharacterSettings::KeyOf(FamilyCharacterId id) {
    std::string key(NameOf(id));
    std::transform(key.begin(), key.end(), key.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return key;
}

std::string FamilyCharacterSettings::Name() const { return Words::Translate("Family/family_name_" + KeyOf(Id)); }

const FamilyCharacterSettings* FamilySettings::GetSettingsByCharacterId(FamilyCharacterId id) const {
    for (auto& character : Characters)
        if (character.Id == id)
            return &character;
    return nullptr;
}

const QuestSettings* FamilySettings::GetQuestSettings(QuestType type) const {
    for (auto& quest : Quests)
        if (quest.QuestType == type)
            return &quest;
    return nullptr;
}

const QuestMilestoneRewards* FamilySettings::GetQuestMilestoneRewards(int32_t rewardId) const {
    for (auto& milestones : QuestMilestones)
        for (auto& chest : milestones.PossibleRewardsList)
            if (chest.Id == rewardId)
                return &chest;
    return nullptr;
}

namespace {
bool HasStars(const std::vector<Reward>& rewards) {
    return std::any_of(rewards.begin(), rewards.end(), [](auto& reward) { return reward.RewardType == RewardType::Stars; });
}

// The following functions return a message for developers, or an empty text if everything is fine.
std::string FindFaultOfQuests(const FamilySettings& settings) {
    for (auto& quest : settings.Quests) {
        bool hasValidParameters = std::all_of(quest.Parameters.begin(), quest.Parameters.end(),
                                              [](auto& parameters) { return parameters.Amount > 0 && parameters.DurationInHr > 0; });
        if (quest.Parameters.empty() || !hasValidParameters || quest.RerollDuration <= 0)
            return Compose("Quest ", quest.QuestType, " needs an amount, a duration and a pause above 0!");
    }
    return "";
}

// Family members give the player quests, with a reward for each.
std::string FindFaultOfCharacters(const FamilySettings& settings) {
    std::set<FamilyCharacterId> ids;
    for (auto& character : settings.Characters) {
        bool isFirst = ids.insert(character.Id).second;
        if (!isFirst)
            return Compose(character.Id, " is listed twice!");

        auto& quests = character.PossibleQuests;
        if (quests.empty() || character.PossibleQuestRewards.empty())
            return Compose(character.Id, " has no quest or no reward!");
        if (!std::all_of(quests.begin(), quests.end(), [&](auto quest) { return settings.GetQuestSettings(quest); }))
            return Compose(character.Id, " has a quest that is missing in Quests!");
        if (HasStars(character.PossibleQuestRewards))
            return "Stars come from levels only!";
    }
    return "";
}

// Finished quests fill a progress bar with a chest at its end. There must be one for each number of family members that the player has
// unlocked. Saved games refer to a chest by its number, so no number may be used twice.
std::string FindFaultOfMilestones(const FamilySettings& settings) {
    auto& allMilestones = settings.QuestMilestones;
    for (size_t count = 1; count <= settings.Characters.size(); ++count) {
        auto found = std::find_if(allMilestones.begin(), allMilestones.end(),
                                  [&](auto& milestones) { return milestones.UnlockCharacters == static_cast<int32_t>(count); });
        if (found == allMilestones.end() || found->PossibleTargets.empty() || found->PossibleRewardsList.empty())
            return Compose("There are no targets or no chests for ", count, " family members!");
    }

    std::set<int32_t> chestIds;
    for (auto& milestones : allMilestones) {
        auto& targets = milestones.PossibleTargets;
        if (std::any_of(targets.begin(), targets.end(), [](int target) { return target < 1; }))
            return "Each target of a progress bar must be above 0!";

        for (auto& chest : milestones.PossibleRewardsList) {
            bool isFirst = chestIds.insert(chest.Id).second;
            if (chest.Id == 0 || !isFirst)
                return "The family's chests need numbers of their own!";
            if (HasStars(chest.Rewards))
                return "Stars come from levels only!";
        }
    }
    return "";
}
}  // namespace

std::string FamilySettings::ValidateSettings() const {
    for (auto* findFault : {&FindFaultOfQuests, &FindFaultOfCharacters, &FindFaultOfMilestones}) {
        auto fault = findFault(*this);
        if (!fault.empty())
            return fault;
    }
    return "";
}
