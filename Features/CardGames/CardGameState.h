#pragma once

#include "GameMechanics/Deal/LevelCardSetup.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "Records/LiveEvents/MiniGameMilestone.h"
#include "Settings/Economy/ShopSettings.h"

#include <concepts>
#include <optional>

// What Higher or Lower and Twenty-One save. Points lead to one gift after the other. After the last gift, the first one comes again.
struct CardGameState : MiniGameState {
    int32_t MilestonePoints = 0;  // points towards the next gift
    int32_t MilestoneIndex = 0;
    int32_t TotalPoints = 0, TotalSimulations = 0;  // a simulation is one guess or one dealt card
    bool BoughtOffer = false;

    static RankDeck MakeDeck();  // returns 52 shuffled cards
};

struct CardGameSettings : MiniGameSettings {
    std::vector<MiniGameMilestone> milestones;

    CardGameSettings() {
        previewLevel = 19;
        startPoints = 5;
    }
    bool IsPlayable() const;  // false if there are no gifts, or if a gift is empty or needs no points
    void AdaptState(CardGameState& state) const;
};

// Takes the settings from the server's message. An offer without an end time ends with the event.
template <std::derived_from<CardGameState> State, class Message>
void ApplySettings(State& state, const Message& message) {
    state.settings = message.settings;
    state.settings->AdaptState(state);

    auto& offer = state.settings->Offer();
    if (offer && offer->endTimestamp == 0)
        offer->endTimestamp = message.endTimestamp;
}
