#include "Features/PiggyBank/PiggyBankState.h"

#include "GameMechanics/Data/LevelDifficulty.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <cstdlib>

int PiggyBankSettings::MaxPiggyBankLevel() const {
    int maxLevel = -1;
    for (auto& level : levels)
        maxLevel = std::max(maxLevel, level.level);
    return maxLevel;
}

const PiggyBankLevel* PiggyBankState::CurrentLevel() const {
    if (settings)
        for (auto& level : settings->levels)
            if (level.level == currentLevel)
                return &level;
    return nullptr;
}

// Returns how many coins a won level of this difficulty adds to the piggy bank.
int PiggyBankState::GetCoinsAdded(LevelDifficulty difficulty) const {
    if (!settings)
        return 0;
    auto& coins = settings->levelCoinRewards;
    switch (difficulty) {
    case LevelDifficulty::Hard: return coins.hardLevelCoins;
    case LevelDifficulty::ExtraHard: return coins.extraHardLevelCoins;
    case LevelDifficulty::Regular: return coins.regularLevelCoins;
    case LevelDifficulty::Bonus: return coins.bonusLevelCoins;
    }
    return 0;
}

int64_t PiggyBankState::AddCoinsToPiggyBank(LevelDifficulty difficulty) {
    int64_t previousCoins = coinsStored;
    coinsStored = std::min(coinsStored + GetCoinsAdded(difficulty), CurrentLevelCoinsGoal());
    return coinsStored - previousCoins;
}

PiggyBankShownState PiggyBankState::CurrentShownState() const {
    return {GameTime::UtcNowTimestamp(), currentLevel, coinsStored, !IsPiggyBankFull()};
}

// Returns whether the piggy bank should open by itself on the home screen. Compares it with what the player has last seen of it.
bool PiggyBankState::ShouldShow() const {
    if (!shownState)
        return true;

    auto& lastSeen = *shownState;
    auto now = CurrentShownState();
    bool wasBought = now.lastShownLevel != lastSeen.lastShownLevel;  // after each purchase, the bank has the next level
    bool hasBecomeFull = now.notCompletedOnShowing != lastSeen.notCompletedOnShowing;
    bool hasDayPassed = std::abs(now.lastShownTimestamp - lastSeen.lastShownTimestamp) >= Millis::Day;
    return wasBought || hasBecomeFull || hasDayPassed;
}
