#pragma once

#include "Model/LiveEvents/MiniGameModel.h"
#include "Records/Rewards/Reward.h"

#include <optional>

// A stage of the game: a number of jars whose order the player has to find out.
struct HappyMealStage {
    int32_t numJars = 0;
    ::Reward reward;
    RECORD(HappyMealStage, numJars, reward)
};

struct HappyMealSettings : MiniGameSettings {
    std::vector<HappyMealStage> stage;
    std::vector<Reward> mainRewards;  // for all stages together
    RECORD(HappyMealSettings, unlockLevel, previewLevel, startPoints, stage, mainRewards)

    HappyMealSettings() { startPoints = 3; }
    bool IsPlayable() const;
};

// The event as the server sends it.
struct HappyMealMsg {
    int64_t id = 0, endTimestamp = 0;
    HappyMealSettings settings;
    RECORD(HappyMealMsg, id, endTimestamp, settings)
};

struct HappyMealJar {
    static constexpr int32_t InvalidJarId = -1389;  // there is no jar yet
    static constexpr int32_t NumberOfJars = 7;      // kinds of jars, whose ids start at 1

    int32_t Id = InvalidJarId;
    RECORD(HappyMealJar, Id)

    bool CanShow() const { return Id != InvalidJarId; }
    bool operator==(const HappyMealJar&) const = default;
};

// A place on the shelf, with the jar that belongs there.
struct HappyMealCell {
    int32_t Index = 0;
    HappyMealJar Jar;
    bool Found = false;  // the player has placed this jar at least once
    RECORD(HappyMealCell, Index, Jar, Found)
};

// A jar on the tray.
struct HappyMealDeckJar {
    HappyMealJar Jar;
    bool Used = false;  // the jar is on the shelf
    RECORD(HappyMealDeckJar, Jar, Used)
};

// A place on the shelf, with the jar that the player has put there.
struct HappyMealChoice {
    HappyMealJar Jar;
    bool CanReveal = false;  // the jar was checked
    bool Hit = false;        // the jar belongs there
    RECORD(HappyMealChoice, Jar, CanReveal, Hit)
};
struct HappyMealChoices {
    std::vector<HappyMealChoice> Choices;  // from the left, without the places that have never been filled
    RECORD(HappyMealChoices, Choices)

    bool IsEqual(const HappyMealChoices& other) const;
    int CountHits() const;
};

// The current stage: the right order of the jars, the tray and the shelf.
struct HappyMealCurrentStage {
    std::vector<HappyMealCell> Cells;  // the right order
    std::vector<HappyMealDeckJar> Deck;  // the tray, with the jars whose place hasn't been found yet
    HappyMealChoices CurrentChoices;
    std::vector<HappyMealChoices> PrevChoices;  // checked shelves, the oldest first
    std::vector<int32_t> ChosenIds;             // all kinds of jars, in the order of the tray
    ::Reward Reward;
    RECORD(HappyMealCurrentStage, Cells, Deck, CurrentChoices, PrevChoices, ChosenIds, Reward)

    static HappyMealCurrentStage Create(const HappyMealStage& stage);

    size_t Place(HappyMealJar jar);  // puts the jar on the first free place, and returns the index of this place
    bool IsFull() const;
    // Checks the full shelf and returns it. Right jars stay on the shelf, all others go back to the tray.
    HappyMealChoices CheckShelf();
};

struct HappyMealState : MiniGameState {
    HappyMealCurrentStage Stage;
    int32_t StageIndex = 0;
    bool FullyCompleted = false;
    int32_t TotalEarnedPoints = 0;
    RECORD(HappyMealState, Id, EndTimestamp, Stage, StageIndex, FullyCompleted, TotalEarnedPoints)

    std::optional<HappyMealSettings> settings;  // not saved

    void Begin();
    float GetMilestoneProgress() const;
};
