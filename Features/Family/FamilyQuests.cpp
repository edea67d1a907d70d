#include "Features/Family/FamilyQuests.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Settings/Economy/FamilySettings.h"

#include <algorithm>

namespace {
using Level = const LevelFinishedArgs&;

// Returns how many objects of this kind were cleared. They only count in levels that have them as a goal.
template <LevelGoalsType goal>
int32_t CountCleared(Level level) {
    auto found = level.CompletedGoals.find(goal);
    return found == level.CompletedGoals.end() ? 0 : found->second;
}

struct QuestKind {
    QuestType type;
    int32_t (*count)(Level level);
};
const QuestKind kinds[] = {
    {QuestType::WinXLevels, [](Level level) -> int32_t { return level.Won; }},
    {QuestType::WinXLevelsFirstTry,
     [](Level level) -> int32_t { return level.Won && level.LevelConfig->LevelProgressionStats.CurrentLoseStreak == 0; }},
    {QuestType::UseExtraCards, [](Level level) { return level.LevelStats.ExtraCardsSpent; }},
    {QuestType::UseWildcards, [](Level level) { return level.LevelStats.WildcardSpent; }},
    {QuestType::UseTrashCan, [](Level level) { return level.LevelStats.TrashCanSpent; }},
    {QuestType::UseBroom, [](Level level) { return level.LevelStats.BroomSpent; }},
    {QuestType::UseHappyJoker, [](Level level) { return level.LevelStats.HappyJokerSpent; }},
    {QuestType::UseUndo, [](Level level) { return level.LevelStats.UndoSpent; }},
    {QuestType::SpawnChoppers, [](Level level) { return level.LevelStats.SpawnPropellers; }},
    {QuestType::SpawnJokers, [](Level level) { return level.LevelStats.SpawnJokers; }},
    {QuestType::CompleteStreaks, [](Level level) { return level.LevelStats.StreaksCompleted; }},
    {QuestType::PlayClubs, [](Level level) { return level.PlayedCards.Clubs; }},
    {QuestType::PlaySpades, [](Level level) { return level.PlayedCards.Spades; }},
    {QuestType::PlayHearts, [](Level level) { return level.PlayedCards.Hearts; }},
    {QuestType::PlayDiamonds, [](Level level) { return level.PlayedCards.Diamonds; }},
    {QuestType::PlayRedCards, [](Level level) { return level.PlayedCards.Red; }},
    {QuestType::PlayBlackCards, [](Level level) { return level.PlayedCards.Black; }},
    {QuestType::RemoveJelly, CountCleared<LevelGoalsType::Jelly>},
    {QuestType::RemoveIce, CountCleared<LevelGoalsType::Freeze>},
    {QuestType::RemoveBox, CountCleared<LevelGoalsType::BoxEffect>},
    {QuestType::RemoveCounter, CountCleared<LevelGoalsType::CounterEffect>},
    {QuestType::SaveDeckCards, [](Level level) { return level.Won ? level.RemainingCards : 0; }},
    {QuestType::SpawnWildcards, [](Level level) { return level.LevelStats.SpawnWildcards; }},
};
}  // namespace

int32_t CalculateProgress(QuestType type, const LevelFinishedArgs& level) {
    auto* kind = std::find_if(std::begin(kinds), std::end(kinds), [&](auto& kind) { return kind.type == type; });
    return kind == std::end(kinds) ? 0 : kind->count(level);
}
