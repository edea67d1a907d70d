#include "Features/HiddenGarden/HiddenGardenTable.h"

#include "GameMechanics/Deal/CardRandomnessProvider.h"

#include <algorithm>
#include <cstdlib>

// ---- Places of the cards

std::vector<CellId> HGTableSecret::GetCells(CellId anchor) const {
    int rows = 0, columns = 0, turn = std::abs(angle);
    if (turn == 0) {
        rows = numCells == 6 ? 3 : 2;
        columns = numCells == 4 || numCells == 6 ? 2 : 1;
    } else if (turn == 45 || turn == 90) {
        rows = turn == 45 || numCells == 4 ? 2 : 1;
        columns = 2;
    }

    auto [firstRow, firstColumn] = anchor;
    int columnStep = angle < 0 ? -1 : 1;  // a card with a negative angle extends to the left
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

    auto isFree = [&](CellId id) { return std::find(freeCells.begin(), freeCells.end(), id) != freeCells.end(); };
    for (auto anchor : freeCells) {
        auto covered = secret.GetCells(anchor);
        if (!covered.empty() && std::all_of(covered.begin(), covered.end(), isFree))
            return covered;
    }
    return {};
}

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

    auto secrets = table.secrets;  // the largest shapes first; of equally large ones, the most turned first
    std::stable_sort(secrets.begin(), secrets.end(), [](auto& one, auto& other) {
        return std::pair(one.numCells, std::abs(one.angle)) > std::pair(other.numCells, std::abs(other.angle));
    });

    auto hand = HiddenGardenGoalsCombinator::GetRankInfos(secrets.size());
    CardRandomnessProvider random(seed);
    for (size_t i = 0; i < secrets.size(); ++i) {
        auto covered = FindRoom(secrets[i], created.Cells, random);
        if (covered.empty())
            return std::nullopt;

        for (auto id : covered)
            created.FindCell(id)->Occupied = true;
        size_t goal = secrets.size() - 1 - i;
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

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::Get(Hand hand, size_t numOfGoals) {
    FreeRandom random;
    auto anySuit = [&] { return static_cast<CardSuit>(random.Range(1, Suits + 1)); };
    CardRankInfo card{random.Range(1, Ranks + 1), anySuit()};
    if (hand == FullHouse)
        return GetFullHouse(card.Rank, numOfGoals, random);
    if (hand == Flush)
        return GetFlush(card.CardSuit, numOfGoals, random);
    if (hand == RoyalFlush) {  // ends with the ace
        int firstRank = (Ace - static_cast<int>(numOfGoals) + Ranks) % Ranks + 1;
        card = {firstRank, CardSuit::Clubs};
    }

    std::vector<CardRankInfo> cards;
    while (cards.size() < numOfGoals) {
        cards.push_back(card);
        if (hand == Straight)
            card.CardSuit = anySuit();
        card = SuitHelper::NextCard(card);
    }
    return cards;
}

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
    constexpr HandSize FiveCombinations[] = {{RoyalFlush, 7}, {StraightFlush, 13}, {FullHouse, 8}, {Straight, SIZE_MAX}, {Flush, 13}};
    std::vector<Hand> possibleHands;
    for (auto [hand, maxCards] : FiveCombinations)
        if (numOfGoals <= maxCards)
            possibleHands.push_back(hand);
    return Get(random.Pick(possibleHands), numOfGoals);
}
