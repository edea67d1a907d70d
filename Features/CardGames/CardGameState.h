#pragma once

#include "GameMechanics/Deal/LevelCardSetup.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "Records/LiveEvents/MiniGameMilestone.h"
#include "Settings/Economy/ShopSettings.h"

#include <concepts>
#include <optional>

// What both card games have: points that open one gift after the other, and then the first one again.
struct CardGameState : MiniGameState {
    int32_t MilestonePoints = 0;  // towards the next gift
    int32_t MilestoneIndex = 0;
    int32_t TotalPoints = 0, TotalSimulations = 0;  // a simulation is a guess or a card
    bool BoughtOffer = false;

    static RankDeck MakeDeck();  // 52 cards, shuffled: from then on all that comes is fixed
};

struct CardGameSettings : MiniGameSettings {
    std::vector<MiniGameMilestone> milestones;

    CardGameSettings() {
        previewLevel = 19;
        startPoints = 5;
    }
    bool IsPlayable() const;  // each gift needs a point at least
    // The same event may come back with other gifts: the next one may be missing, or open with fewer points than there are.
    void Fit(CardGameState& state) const;
};

// An offer without an end ends with its event.
template <std::derived_from<CardGameState> State, class Message>
void TakeSettings(State& held, const Message& message) {
    held.settings = message.settings;
    held.settings->Fit(held);
    if (auto& offer = held.settings->Offer(); offer && offer->endTimestamp == 0)
        offer->endTimestamp = message.endTimestamp;
}
