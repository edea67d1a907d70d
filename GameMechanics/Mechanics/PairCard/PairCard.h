#pragma once

#include "GameMechanics/Cards/Card.h"

// A cactus or a watering can. They are played onto each other: each watering can makes a cactus grow by a level, until the cactus is
// complete and disappears.
class PairCard final : public Card {
public:
    PairCard(SolitaireEngine& engine, CardSettingsInfo& settings) : Card(engine, settings), Level(settings.Parameter) {}

    static constexpr int MaxCactusLevel = 3;
    static bool IsCactusCompleted(int level) { return level > MaxCactusLevel; }

    const int Level;
    ::PairCardType PairCardType() const { return SettingsInfo.PairCardType; }

    static std::string Validate(const LevelSettingsInput& level, const CardSettingsInfo& owner);

    bool CanBeUsedByPropeller() const override { return false; }
    bool CanBeUsedByBooster(RewardType) const override { return false; }
    bool CanBeUsedByPowerUp(RewardType) const override { return false; }

protected:
    std::string DescribeKind() const override;
    bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) override;
    BaseUserAction* CreateDefaultAction() override;
};
