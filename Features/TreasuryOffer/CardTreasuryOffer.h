#pragma once

#include "Records/LiveEvents/MiniGameMilestone.h"
#include "Utility/RecordTypes.h"

// How the trail looks.
ENUM(TreasuryOfferType, int32_t, Default = 1, Holiday = 2)

// A gift of the trail. It is bought in the store, or else costs coins, a video or nothing.
struct TreasurySlot {
    std::vector<Reward> rewards;
    std::string productId;
    int64_t coinPrice = 0;
    bool videoAd = false;
    int32_t milestonePoints = 0;  // thimbles that come with it
    RECORD(TreasurySlot, rewards, productId, coinPrice, videoAd, milestonePoints)

    bool IsRealMoneyOffer() const { return !productId.empty(); }
};

struct TreasuryOfferSettings {
    bool circular = true;          // after the last gift comes the first one again
    int32_t enabledFromLevel = 0;  // won levels
    int32_t templateIndex = 0;     // for analytics
    std::vector<TreasurySlot> slots;
    std::vector<MiniGameMilestone> milestones;  // these always begin anew
    RECORD(TreasuryOfferSettings, circular, enabledFromLevel, templateIndex, slots, milestones)
};

// The server's word.
struct CardTreasuryOfferMsg {
    int64_t id = 0, endTimestamp = 0;
    TreasuryOfferType offerType = TreasuryOfferType::Default;
    TreasuryOfferSettings settings;
    RECORD(CardTreasuryOfferMsg, id, endTimestamp, offerType, settings)
};

// How far the player has come on it.
struct CardTreasuryOffer {
    int64_t id = 0, endTimestamp = 0;
    bool shown = false;
    int64_t lastShownTimestamp = 0;
    TreasuryOfferType OfferType = TreasuryOfferType::Default;
    int32_t currentIndex = 0;  // of the next gift
    bool hasMilestonesStarted = false;
    int32_t milestonePoints = 0;  // towards the milestone below
    int32_t milestoneIndex = 0;
    RECORD(CardTreasuryOffer, id, endTimestamp, shown, lastShownTimestamp, OfferType, currentIndex, hasMilestonesStarted, milestonePoints,
           milestoneIndex)

    std::optional<TreasuryOfferSettings> settings;  // not saved

    bool HasValidSettings() const { return settings && !settings->slots.empty(); }
    const TreasurySlot& Slot(int place) const { return settings->slots.at(static_cast<size_t>(place)); }
    std::optional<int> FindPlace(int relativeIndex) const;  // of a gift, counted from the next one; none behind the end
    bool HasMilestonePoints() const { return hasMilestonesStarted && settings && !settings->milestones.empty(); }
    const MiniGameMilestone& CurrentMilestone() const;
    std::string MilestoneChestImage(int index) const;

    // The next gift is taken. Whether a milestone is reached with that: what is left over counts for the one after it.
    bool AdvanceMilestone(int points);
};
