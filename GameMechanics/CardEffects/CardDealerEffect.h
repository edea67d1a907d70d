#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardSettingsInfo.h"

// Deals more cards onto the table when its card is played. What they are and where they will lie is drawn at the start.
class CardDealerEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    std::vector<CardSettingsInfo> CardSettingsSpawns;

    void OnInitialized() override;
    bool Reacts() const override { return true; }
    void AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
};
