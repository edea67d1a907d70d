#include "Features/HiddenGarden/HiddenGardenTable.h"

#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "Utility/Contains.h"

#include <algorithm>
#include <cstdlib>

// ---- Places of the cards

struct SizeInCells {
    int rows = 0, columns = 0;
};

// Returns how many rows and columns of the garden bed a hidden card covers. It can be upright, diagonal, or lie on its side.
static SizeInCells GetSize(const HGTableSecret& hiddenCard) {
    int numCells = hiddenCard.numCells;
    switch (std::abs(hiddenCard.angle)) {
    case 0:
        if (numCells == 6)  // cards of this size are always upright
            return {.rows = 3, .columns = 2};
        return {.rows = 2, .columns = numCells == 4 ? 2 : 1};
    case 45: return {.rows = 2, .columns = 2};
    case 90: return {.rows = numCells == 4 ? 2 : 1, .columns = 2};
    default: return {};  // no such shape
    }
}

// Returns the cells of the garden bed that a hidden card covers. The anchor is its upper left cell, or the upper right one if the card is
// turned clockwise, which is a negative angle.
std::vector<CellId> HGTableSecret::GetCells(CellId anchor) const {
    auto [rows, columns] = GetSize(*this);
    auto [firstRow, firstColumn] = anchor;
    int columnStep = angle < 0 ? -1 : 1;
    std::vector<CellId> cells;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            cells.push_back({firstRow + row, firstColumn + column * columnStep});
    return cells;
}

HiddenGardenCell* HiddenGardenTable::FindCell(CellId id) {
    auto found = std::find_if(Cells.begin(), Cells.end(), [&](auto& cell) { return cell.Id() == id; });
    return found == Cells.end() ? nullptr : &*found;
}

// The player removes the grass cell by cell. A card is found when no grass covers it any more.
bool HiddenGardenTable::CanBeRevealed(const HiddenGardenCard& card) {
    if (card.Revealed)
        return false;

    auto covered = card.GetCells();
    return std::all_of(covered.begin(), covered.end(), [this](CellId id) {
        auto* cell = FindCell(id);
        return !cell || cell->Open;
    });
}

bool HiddenGardenTable::IsCompleted() const {
    return std::all_of(Cards.begin(), Cards.end(), [](auto& card) { return card.Revealed; });
}

// ---- New tables

// Returns the cells for this shape at a random free place; empty if it fits nowhere.
static std::vector<CellId> FindRoom(const HGTableSecret& secret, const std::vector<HiddenGardenCell>& cells,
                                    CardRandomnessProvider& random) {
    std::vector<CellId> freeCells;
    for (auto& cell : cells)
        if (!cell.Occupied)
            freeCells.push_back(cell.Id());
    random.Shuffle(freeCells);

    auto isFree = [&](CellId id) { return Contains(freeCells, id); };
    for (auto anchor : freeCells) {
        auto covered = secret.GetCells(anchor);
        if (!covered.empty() && std::all_of(covered.begin(), covered.end(), isFree))
            return covered;
    }
    return {};
}

// Creates a garden bed: cards are hidden under its grass, and the player has to find them. A row above the bed shows these cards.
std::optional<HiddenGardenTable> HiddenGardenTable::Create(int32_t order, const HGTable& table, int64_t seed) {
    constexpr int PlainGrass = 0, TileCount = 7;
    HiddenGardenTable created{.Stage = order, .NumRows = table.rowNum, .NumCol = table.colNum};
    FreeRandom tileRandom;
    for (int32_t row = 0; row < table.rowNum; ++row)
        for (int32_t column = 0; column < table.colNum; ++column) {
            bool isPlain = tileRandom.Range(0, 2) != 0;
            int32_t tile = isPlain ? PlainGrass : tileRandom.Range(0, TileCount);
            created.Cells.push_back({.RowId = row, .ColId = column, .TileId = tile});
        }

    // Place the largest cards first, while there is the most room. `numCells` is the size of the upright card. A diagonal one covers more
    // cells, so of equally large cards, place turned ones first.
    auto secrets = table.secrets;
    std::stable_sort(secrets.begin(), secrets.end(), [](auto& one, auto& other) {
        return std::pair(one.numCells, std::abs(one.angle)) > std::pair(other.numCells, std::abs(other.angle));
    });

    auto hand = HiddenGardenGoalsCombinator::GetRankInfos(secrets.size());  // the ranks and suits of the hidden cards
    CardRandomnessProvider random(seed);
    for (size_t i = 0; i < secrets.size(); ++i) {
        auto covered = FindRoom(secrets[i], created.Cells, random);
        if (covered.empty())
            return std::nullopt;

        for (auto id : covered)
            created.FindCell(id)->Occupied = true;
        size_t goal = secrets.size() - 1 - i;  // in the row above the bed, the largest cards come last
        created.Cards.push_back({covered[0].RowId, covered[0].ColId, secrets[i], hand[goal], static_cast<int32_t>(goal)});
    }
    return created;
}

// ---- Ranks and suits

static constexpr int Ranks = 13, Suits = 4, Ace = 1;

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetOfOneRank(int rank, size_t number) {
    std::vector<CardRankInfo> cards;
    for (auto suit : {CardSuit::Diamonds, CardSuit::Clubs, CardSuit::Hearts, CardSuit::Spades})
        cards.push_back({rank, suit});
    if (number < cards.size())
        FreeRandom().KilnShuffle(cards);
    cards.resize(number);
    return cards;
}

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetFullHouse(int rank, size_t numOfGoals, FreeRandom& random) {
    auto cards = GetOfOneRank(rank, (numOfGoals + 1) / 2);
    int otherRank = (rank - 1 + random.Range(1, Ranks)) % Ranks + 1;
    for (auto& card : GetOfOneRank(otherRank, numOfGoals / 2))
        cards.push_back(card);
    return cards;
}

// Returns different random ranks of one suit.
std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetFlush(CardSuit suit, size_t numOfGoals, FreeRandom& random) {
    std::vector<int> ranks;
    for (int rank = 1; rank <= Ranks; ++rank)
        ranks.push_back(rank);
    random.KilnShuffle(ranks);
    ranks.resize(numOfGoals);

    std::vector<CardRankInfo> cards;
    for (int rank : ranks)
        cards.push_back({rank, suit});
    return cards;
}

// Returns random cards that form this hand of poker. A hand can have any number of cards here, not only five.
std::vector<CardRankInfo> HiddenGardenGoalsCombinator::Get(Hand hand, size_t numOfGoals) {
    FreeRandom random;
    auto anySuit = [&] { return static_cast<CardSuit>(random.Range(1, Suits + 1)); };
    CardRankInfo card{random.Range(1, Ranks + 1), anySuit()};
    if (hand == FullHouse)
        return GetFullHouse(card.Rank, numOfGoals, random);
    if (hand == Flush)
        return GetFlush(card.CardSuit, numOfGoals, random);
    if (hand == RoyalFlush) {  // always the highest clubs, up to the ace: five cards begin with the 10, six with the 9
        int firstRank = (Ace - static_cast<int>(numOfGoals) + Ranks) % Ranks + 1;
        card = {firstRank, CardSuit::Clubs};
    }

    // The remaining hands consist of successive cards, beginning with this one.
    std::vector<CardRankInfo> cards;
    while (cards.size() < numOfGoals) {
        cards.push_back(card);
        if (hand == Straight)
            card.CardSuit = anySuit();
        card = SuitHelper::NextCard(card);
    }
    return cards;
}

// Returns the ranks and suits of the cards that are hidden in a garden bed. Three or four cards all have the same rank. Any other number
// forms a random hand of poker, which can have fewer or more than five cards here.
std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetRankInfos(size_t numOfGoals) {
    FreeRandom random;
    if (numOfGoals == 3 || numOfGoals == 4) {
        int rank = random.Range(1, Ranks + 1);
        return GetOfOneRank(rank, numOfGoals);
    }

    struct HandSize {
        Hand hand;
        size_t maxCards;
    };
    constexpr HandSize FiveCombinations[] = {
        {RoyalFlush, 7},  // only high cards, from the eight to the ace
        {StraightFlush, Ranks},  // all cards of a suit
        {FullHouse, 2 * Suits},  // two ranks, in all suits
        {Straight, SIZE_MAX},  // its suits are random, and after the king, it continues with the ace
        {Flush, Ranks},  // all cards of a suit
    };
    std::vector<Hand> possibleHands;
    for (auto [hand, maxCards] : FiveCombinations)
        if (numOfGoals <= maxCards)
            possibleHands.push_back(hand);
    return Get(random.Pick(possibleHands), numOfGoals);
}
