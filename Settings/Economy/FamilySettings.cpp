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

static bool HasStars(const std::vector<Reward>& rewards) {
    return std::any_of(rewards.begin(), rewards.end(), [](auto& reward) { return reward.RewardType == RewardType::Stars; });
}

std::string FamilySettings::ValidateSettings() const {
    for (auto& quest : Quests) {
        bool isSound = !quest.Parameters.empty() && quest.RerollDuration > 0;
        for (auto& size : quest.Parameters)
            isSound &= size.Amount > 0 && size.DurationInHr > 0;
        if (!isSound)
            return Compose("Quest ", quest.QuestType, " needs an amount, a duration and a pause above 0!");
    }
    std::set<FamilyCharacterId> characters;
    for (auto& character : Characters) {
        auto& wishes = character.PossibleQuests;
        if (!characters.insert(character.Id).second)
            return Compose(character.Id, " is listed twice!");
        if (wishes.empty() || character.PossibleQuestRewards.empty())
            return Compose(character.Id, " has no quest or no reward!");
        if (!std::all_of(wishes.begin(), wishes.end(), [&](auto wish) { return GetQuestSettings(wish); }))
            return Compose(character.Id, " has a quest that is missing in Quests!");
        if (HasStars(character.PossibleQuestRewards))
            return "Stars come from levels only!";
    }
    std::set<int32_t> chests;
    for (size_t count = 1; count <= Characters.size(); ++count) {
        auto bar = std::find_if(QuestMilestones.begin(), QuestMilestones.end(),
                                [&](auto& milestones) { return milestones.UnlockCharacters == static_cast<int32_t>(count); });
        if (bar == QuestMilestones.end() || bar->PossibleTargets.empty() || bar->PossibleRewardsList.empty())
            return Compose("There are no targets or no chests for ", count, " family members!");
    }
    for (auto& milestones : QuestMilestones) {
        if (std::any_of(milestones.PossibleTargets.begin(), milestones.PossibleTargets.end(), [](int target) { return target < 1; }))
            return "Each target of a progress bar must be above 0!";
        for (auto& chest : milestones.PossibleRewardsList) {
            if (chest.Id == 0 || !chests.insert(chest.Id).second)
                return "The family's chests need numbers of their own!";
            if (HasStars(chest.Rewards))
                return "Stars come from levels only!";
        }
    }
    return "";
}
