#pragma once

#include "Model/LiveEvents/MiniGameModel.h"
#include "Records/Rewards/Reward.h"

#include <optional>

// A page of the book: so many jars stand in an order that nobody tells.
struct HappyMealStage {
    int32_t numJars = 0;
    ::Reward reward;
    RECORD(HappyMealStage, numJars, reward)
};

struct HappyMealSettings : MiniGameSettings {
    std::vector<HappyMealStage> stage;
    std::vector<Reward> mainRewards;  // for the whole book
    RECORD(HappyMealSettings, unlockLevel, previewLevel, startPoints, stage, mainRewards)

    HappyMealSettings() { startPoints = 3; }
    bool IsPlayable() const;
};

// The server's word.
struct HappyMealMsg {
    int64_t id = 0, endTimestamp = 0;
    HappyMealSettings settings;
    RECORD(HappyMealMsg, id, endTimestamp, settings)
};

struct HappyMealJar {
    static constexpr int32_t InvalidJarId = -1389;  // nothing stands there yet
    static constexpr int32_t NumberOfJars = 7;      // kinds, from 1

    int32_t Id = InvalidJarId;
    RECORD(HappyMealJar, Id)

    bool CanShow() const { return Id != InvalidJarId; }
    bool operator==(const HappyMealJar&) const = default;
};

// A place of the recipe, with the jar that belongs there.
struct HappyMealCell {
    int32_t Index = 0;
    HappyMealJar Jar;
    bool Found = false;  // this jar has been taken once
    RECORD(HappyMealCell, Index, Jar, Found)
};

// A jar on the tray.
struct HappyMealDeckJar {
    HappyMealJar Jar;
    bool Used = false;  // stands on the shelf
    RECORD(HappyMealDeckJar, Jar, Used)
};

// A place on a shelf.
struct HappyMealChoice {
    HappyMealJar Jar;
    bool CanReveal = false;  // it has been judged
    bool Hit = false;        // the right jar
    RECORD(HappyMealChoice, Jar, CanReveal, Hit)
};
struct HappyMealChoices {
    std::vector<HappyMealChoice> Choices;  // from the left; what has never been filled is missing
    RECORD(HappyMealChoices, Choices)

    bool IsEqual(const HappyMealChoices& other) const;
    int Hits() const;
};

struct HappyMealCurrentStage {
    std::vector<HappyMealCell> Cells;  // the recipe
    std::vector<HappyMealDeckJar> Deck;  // jars that aren't in place yet
    HappyMealChoices CurrentChoices;
    std::vector<HappyMealChoices> PrevChoices;  // judged, the oldest one first
    std::vector<int32_t> ChosenIds;             // all kinds, in the order of the tray
    ::Reward Reward;
    RECORD(HappyMealCurrentStage, Cells, Deck, CurrentChoices, PrevChoices, ChosenIds, Reward)

    static HappyMealCurrentStage Create(const HappyMealStage& stage);

    size_t Place(HappyMealJar jar);  // on the first free place, which it answers
    bool IsFull() const;
    // What stands right stays, all else comes back to the tray.
    HappyMealChoices Judge();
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
