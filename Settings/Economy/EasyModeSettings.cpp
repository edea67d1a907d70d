#include "Settings/Economy/EasyModeSettings.h"

namespace {
EasyModeAttemptsInfo RowFor(const std::vector<EasyModeAttemptsInfo>& table, int count) {
    for (auto& row : table)
        if (row.AttemptFrom <= count && count <= row.AttemptTo)
            return row;
    return {};
}

const EasyModeLevelDifficultyInfo* Find(const std::vector<EasyModeLevelDifficultyInfo>& entries, LevelDifficulty difficulty) {
    for (auto& entry : entries)
        if (entry.LevelDifficulty == difficulty)
            return &entry;
    return nullptr;
}
}  // namespace

// Returns the help for a player who has lost several times in a row: more cards, and more of them fit.
EasyModeAttemptsInfo EasyModeSettings::FindHelp(int userLevel, LevelDifficulty difficulty, int lossesInARow) const {
    auto* helpByLosses = FindHelpTable(userLevel, difficulty);
    return helpByLosses ? RowFor(*helpByLosses, lossesInARow) : EasyModeAttemptsInfo();
}

// Returns the level's own table if it has one. Otherwise, levels of the same range and difficulty share a table. Returns null if there is
// none.
const std::vector<EasyModeAttemptsInfo>* EasyModeSettings::FindHelpTable(int userLevel, LevelDifficulty difficulty) const {
    for (auto& level : overrides)
        if (level.UserLevel == userLevel)
            return &level.AttemptsRange;

    for (auto& levelRange : templates) {
        if (!levelRange.Covers(userLevel))
            continue;
        auto* sharedTable = Find(levelRange.Attempts, difficulty);
        return sharedTable ? &sharedTable->AttemptsRange : nullptr;
    }
    return nullptr;
}

int EasyModeSettings::GetNumberOfRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const {
    return FindHelp(userLevel, difficulty, numberOfTries).NumberOfRiggedCards;
}
int EasyModeSettings::GetBonusCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const {
    return FindHelp(userLevel, difficulty, numberOfTries).BonusCards;
}
int EasyModeSettings::GetNumberOfLastRiggedCards(int userLevel, LevelDifficulty difficulty, int numberOfTries) const {
    return FindHelp(userLevel, difficulty, numberOfTries).NumberOfLastRiggedCards;
}
int EasyModeSettings::GetNumberOfRiggedCardsForSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const {
    auto* entry = Find(solitaireLeagueEntries, difficulty);
    return entry ? RowFor(entry->AttemptsRange, numberOfTries).NumberOfRiggedCards : 0;
}
int EasyModeSettings::GetBonusCardsSolitaireLeague(int numberOfTries, LevelDifficulty difficulty) const {
    auto* entry = Find(solitaireLeagueEntries, difficulty);
    return entry ? RowFor(entry->AttemptsRange, numberOfTries).BonusCards : 0;
}

// Returns how the deck changes for a player who has won several times in a row. Usually the number is negative, which makes the level
// harder.
int EasyModeSettings::GetBonusCardsWinningStreak(int userLevel, LevelDifficulty difficulty, int winningStreak) const {
    for (auto& range : winningTemplates)
        if (range.Covers(userLevel)) {
            auto* entry = Find(range.Attempts, difficulty);
            return entry ? RowFor(entry->AttemptsRange, winningStreak).BonusCards : 0;
        }
    return 0;
}

// Mom's Gift, a bonus for wins in a row, makes levels easier. Returns whether the level must be dealt so that it is as hard as without the
// gift.
bool EasyModeSettings::GetOverrideMomsGiftControl(int userLevel, LevelDifficulty difficulty, int currentWinningStreak) const {
    for (auto& range : winningTemplates) {
        auto* entry = range.Covers(userLevel) ? Find(range.Attempts, difficulty) : nullptr;
        if (entry)
            return RowFor(entry->AttemptsRange, currentWinningStreak).OverrideMomsGiftControl;
    }
    return false;
}
