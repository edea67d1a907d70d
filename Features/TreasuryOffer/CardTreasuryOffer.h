#pragma once

#include "Records/LiveEvents/MiniGameMilestone.h"
#include "Utility/RecordTypes.h"

// The look of the offer: the Thimble Trail or the Beach Trail. Saves and messages contain the numbers: never change one.
ENUM(TreasuryOfferType, int32_t, Default = 1, Holiday = 2)

// A gift of the trail. It costs real money, coins or a video, or it is free.
struct TreasurySlot {
    std::vector<Reward> rewards;
    std::string productId;
    int64_t coinPrice = 0;
    bool videoAd = false;
    int32_t milestonePoints = 0;  // points that come with the gift, shown as thimbles
    RECORD(TreasurySlot, rewards, productId, coinPrice, videoAd, milestonePoints)

    bool IsRealMoneyOffer() const { return !productId.empty(); }
};

struct TreasuryOfferSettings {
    bool circular = true;          // after the last gift, the first one comes again
    int32_t enabledFromLevel = 0;  // won levels
    int32_t templateIndex = 0;     // for analytics
    std::vector<TreasurySlot> slots;
    std::vector<MiniGameMilestone> milestones;  // after the last one, the first one comes again
    RECORD(TreasuryOfferSettings, circular, enabledFromLevel, templateIndex, slots, milestones)
};

// The event as the server sends it.
struct CardTreasuryOfferMsg {
    int64_t id = 0, endTimestamp = 0;
    TreasuryOfferType offerType = TreasuryOfferType::Default;
    TreasuryOfferSettings settings;
    RECORD(CardTreasuryOfferMsg, id, endTimestamp, offerType, settings)
};

// The player's progress on the trail.
struct CardTreasuryOffer {
    int64_t id = 0, endTimestamp = 0;
    bool shown = false;
    int64_t lastShownTimestamp = 0;
    TreasuryOfferType OfferType = TreasuryOfferType::Default;
    int32_t currentIndex = 0;  // the next gift
    bool hasMilestonesStarted = false;
    int32_t milestonePoints = 0;  // points towards the milestone at milestoneIndex
    int32_t milestoneIndex = 0;
    RECORD(CardTreasuryOffer, id, endTimestamp, shown, lastShownTimestamp, OfferType, currentIndex, hasMilestonesStarted, milestonePoints,
           milestoneIndex)

    std::optional<TreasuryOfferSettings> settings;  // not saved

    bool HasValidSettings() const { return settings && !settings->slots.empty(); }
    const TreasurySlot& Slot(int place) const { return settings->slots.at(static_cast<size_t>(place)); }
    std::optional<int> FindSlotIndex(int relativeIndex) const;  // relativeIndex 0 is the next gift; returns nothing after the last
    bool HasMilestonePoints() const { return hasMilestonesStarted && settings && !settings->milestones.empty(); }
    int CurrentMilestoneIndex() const;
    const MiniGameMilestone& CurrentMilestone() const;
    std::string MilestoneChestImage(int index) const;

    // Adds the points of a gift that the player has taken. Returns whether the milestone is reached. The points that are
    // left over count for the next milestone.
    bool AdvanceMilestone(int points);
};
