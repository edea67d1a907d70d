#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "Records/Rewards/Reward.h"

#include <optional>
#include <vector>

class FreeRandom;

struct CellId {
    int32_t RowId = 0, ColId = 0;
    bool operator==(const CellId&) const = default;
};

// The shape of a hidden card: two cells one above the other, or a block of four or six cells. Two cells that are turned by 90 degrees lie
// side by side. A card that is turned by 45 degrees covers a block of four.
struct HGTableSecret {
    int32_t angle = 0, numCells = 0;  // the angle is 0, 45, 90, -45 or -90 degrees
    RECORD(HGTableSecret, angle, numCells)

    std::vector<CellId> GetCells(CellId anchor) const;  // returns all cells that the card covers; empty for an unknown shape
};

// A table as the server describes it.
struct HGTable {
    int32_t rowNum = 0, colNum = 0;
    std::vector<HGTableSecret> secrets;
    std::vector<Reward> rewards;  // gifts for finding all cards
    int32_t stage = 0;            // index in the list of tables
    RECORD(HGTable, rowNum, colNum, secrets, rewards, stage)
};

struct HiddenGardenCell {
    int32_t RowId = 0, ColId = 0;
    bool Open = false, Occupied = false;
    int32_t TileId = 0;  // picture of the grass
    RECORD(HiddenGardenCell, RowId, ColId, Open, Occupied, TileId)

    CellId Id() const { return {RowId, ColId}; }
};

struct HiddenGardenCard {
    int32_t RowId = 0, ColId = 0;
    HGTableSecret Secret;
    CardRankInfo RankInfo;
    int32_t GoalId = 0;  // its place in the row of wanted cards, which is shown above the table
    bool Revealed = false;
    RECORD(HiddenGardenCard, RowId, ColId, Secret, RankInfo, GoalId, Revealed)

    std::vector<CellId> GetCells() const { return Secret.GetCells({RowId, ColId}); }
};

// A table with cards hidden under grass, shown as a garden bed. Together, the cards are a hand of poker.
struct HiddenGardenTable {
    int32_t Stage = 0, NumRows = 0, NumCol = 0;
    std::vector<HiddenGardenCell> Cells;  // row by row
    std::vector<HiddenGardenCard> Cards;  // in the order in which they were placed
    RECORD(HiddenGardenTable, Stage, NumRows, NumCol, Cells, Cards)

    // Creates a table. Only the seed decides where the cards are. Returns nothing if there is no room for all cards.
    static std::optional<HiddenGardenTable> Create(int32_t order, const HGTable& table, int64_t seed);

    HiddenGardenCell* FindCell(CellId id);
    bool CanBeRevealed(const HiddenGardenCard& card);  // the card is still hidden, but no grass covers it any more
    bool IsCompleted() const;                          // all cards are found
};

// Creates a random poker hand with `numOfGoals` cards. If these are three or four cards, they all have the same rank.
struct HiddenGardenGoalsCombinator {
    enum Hand { RoyalFlush = 1, StraightFlush, FullHouse, Straight, Flush };

    static std::vector<CardRankInfo> GetRankInfos(size_t numOfGoals);
    static std::vector<CardRankInfo> Get(Hand hand, size_t numOfGoals);

private:
    static std::vector<CardRankInfo> GetOfOneRank(int rank, size_t number);
    static std::vector<CardRankInfo> GetFullHouse(int rank, size_t numOfGoals, FreeRandom& random);
    static std::vector<CardRankInfo> GetFlush(CardSuit suit, size_t numOfGoals, FreeRandom& random);
};
