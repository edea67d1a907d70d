#include "Features/PiggyBank/PiggyBankState.h"

#include "GameMechanics/Data/LevelDifficulty.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

int PiggyBankSettings::MaxPiggyBankLevel() const {
    int most = -1;
    for (auto& one : levels)
        most = std::max(most, one.level);
    return most;
}

const PiggyBankLevel* PiggyBankState::CurrentLevel() const {
    if (settings)
        for (auto& one : settings->levels)
            if (one.level == currentLevel)
                return &one;
    return nullptr;
}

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
    int64_t before = std::exchange(coinsStored, std::min(coinsStored + GetCoinsAdded(difficulty), CurrentLevelCoinsGoal()));
    return coinsStored - before;
}

PiggyBankShownState PiggyBankState::CurrentShownState() const {
    return {GameTime::UtcNowTimestamp(), currentLevel, coinsStored, !IsPiggyBankFull()};
}

bool PiggyBankState::ShouldShow() const {
    if (!shownState)
        return true;
    auto now = CurrentShownState();
    return now.lastShownLevel != shownState->lastShownLevel || now.notCompletedOnShowing != shownState->notCompletedOnShowing ||
           std::abs(now.lastShownTimestamp - shownState->lastShownTimestamp) >= Millis::Day;
}
