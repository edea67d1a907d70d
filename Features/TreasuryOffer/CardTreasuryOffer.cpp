#include "Features/TreasuryOffer/CardTreasuryOffer.h"

#include <algorithm>

// The server may change the settings while the event is running, so a saved index may be too large.
static int Wrapped(int index, size_t count) { return static_cast<int>(static_cast<uint32_t>(index) % count); }

// Returns the place on the trail of the gift that the player takes next if relativeIndex is 0, of the gift after it if it is 1, and so on.
std::optional<int> CardTreasuryOffer::FindSlotIndex(int relativeIndex) const {
    if (!HasValidSettings())
        return std::nullopt;
    int place = currentIndex + relativeIndex;
    if (settings->circular)
        return Wrapped(place, settings->slots.size());
    return place < static_cast<int>(settings->slots.size()) ? std::optional(place) : std::nullopt;
}

int CardTreasuryOffer::CurrentMilestoneIndex() const { return Wrapped(milestoneIndex, settings->milestones.size()); }

const MiniGameMilestone& CardTreasuryOffer::CurrentMilestone() const {
    return settings->milestones.at(static_cast<size_t>(CurrentMilestoneIndex()));
}

// Each chest looks better than the one before. Milestones with a single gift have no chest, so they don't count.
std::string CardTreasuryOffer::MilestoneChestImage(int index) const {
    constexpr const char* Chests[] = {"cup_reward_4", "cup_reward_3", "daily_bonus_chest", "cup_reward_2", "cup_reward_1"};
    auto& milestones = settings->milestones;
    auto chests =
        std::count_if(milestones.begin(), milestones.begin() + index, [](auto& milestone) { return milestone.rewards.size() > 1; });
    return Chests[std::min<size_t>(static_cast<size_t>(chests), std::size(Chests) - 1)];
}

// Each gift of the trail also brings points. Enough points reach a milestone, which has a gift of its own.
bool CardTreasuryOffer::AdvanceMilestone(int points) {
    milestonePoints += points;
    int needed = CurrentMilestone().points;
    if (milestonePoints < needed)
        return false;

    milestonePoints -= needed;
    milestoneIndex = Wrapped(milestoneIndex + 1, settings->milestones.size());
    return true;
}
