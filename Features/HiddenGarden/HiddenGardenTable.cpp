#include "Features/HiddenGarden/HiddenGardenTable.h"

#include "GameMechanics/Deal/CardRandomnessProvider.h"

#include <algorithm>
#include <cstdlib>

// ---- Places of the cards

std::vector<CellId> HGTableSecret::GetCells(CellId anchor) const {
    auto [row, column] = anchor;
    int rows = 0, columns = 0, turn = std::abs(angle), step = angle < 0 ? -1 : 1;
    if (turn == 0) {
        rows = numCells == 6 ? 3 : 2;
        columns = numCells == 4 || numCells == 6 ? 2 : 1;
    } else if (turn == 45 || turn == 90) {
        rows = turn == 45 || numCells == 4 ? 2 : 1;
        columns = 2;
    }
    std::vector<CellId> cells;
    for (int r = 0; r < rows; ++r)
        for (int c = 0; c < columns; ++c)
            cells.push_back({row + r, column + c * step});
    return cells;
}

HiddenGardenCell* HiddenGardenTable::FindCell(CellId id) {
    auto found = std::find_if(Cells.begin(), Cells.end(), [&](auto& cell) { return cell.Id() == id; });
    return found == Cells.end() ? nullptr : &*found;
}

bool HiddenGardenTable::CanBeRevealed(const HiddenGardenCard& card) {
    auto covered = card.GetCells();
    return !card.Revealed && std::all_of(covered.begin(), covered.end(), [this](CellId id) {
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
    std::vector<CellId> free;
    for (auto& cell : cells)
        if (!cell.Occupied)
            free.push_back(cell.Id());
    random.Shuffle(free);
    for (auto anchor : free) {
        auto covered = secret.GetCells(anchor);
        if (!covered.empty() &&
            std::all_of(covered.begin(), covered.end(), [&](CellId id) { return std::find(free.begin(), free.end(), id) != free.end(); }))
            return covered;
    }
    return {};
}

std::optional<HiddenGardenTable> HiddenGardenTable::Create(int32_t order, const HGTable& table, int64_t seed) {
    constexpr int PlainGrass = 0, Tiles = 7;
    HiddenGardenTable created{.Stage = order, .NumRows = table.rowNum, .NumCol = table.colNum};
    FreeRandom tiles;
    for (int32_t row = 0; row < table.rowNum; ++row)
        for (int32_t column = 0; column < table.colNum; ++column)
            created.Cells.push_back({.RowId = row, .ColId = column, .TileId = tiles.Range(0, 2) ? PlainGrass : tiles.Range(0, Tiles)});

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

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetOfOneRank(int rank, size_t number) {
    std::vector<CardRankInfo> cards;
    for (auto suit : {CardSuit::Diamonds, CardSuit::Clubs, CardSuit::Hearts, CardSuit::Spades})
        cards.push_back({rank, suit});
    if (number < cards.size())
        FreeRandom().KilnShuffle(cards);
    cards.resize(number);
    return cards;
}

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::Get(Hand hand, size_t numOfGoals) {
    constexpr int Ranks = 13, Suits = 4, Ace = 1;
    FreeRandom random;
    auto anySuit = [&] { return static_cast<CardSuit>(random.Range(1, Suits + 1)); };
    CardRankInfo card{random.Range(1, Ranks + 1), anySuit()};
    int number = static_cast<int>(numOfGoals);
    std::vector<CardRankInfo> cards;
    switch (hand) {
    case FullHouse: {
        cards = GetOfOneRank(card.Rank, (numOfGoals + 1) / 2);
        int other = (card.Rank - 1 + random.Range(1, Ranks)) % Ranks + 1;
        for (auto& one : GetOfOneRank(other, numOfGoals / 2))
            cards.push_back(one);
        return cards;
    }
    case Flush: {
        std::vector<int> ranks;
        for (int rank = 1; rank <= Ranks; ++rank)
            ranks.push_back(rank);
        random.KilnShuffle(ranks);
        ranks.resize(numOfGoals);
        for (int rank : ranks)
            cards.push_back({rank, card.CardSuit});
        return cards;
    }
    case RoyalFlush:  // ends with the ace
        card = {(Ace - number + Ranks) % Ranks + 1, CardSuit::Clubs};
        break;
    default: break;
    }
    for (; cards.size() < numOfGoals; card = SuitHelper::NextCard(card)) {
        cards.push_back(card);
        if (hand == Straight)
            card.CardSuit = anySuit();
    }
    return cards;
}

std::vector<CardRankInfo> HiddenGardenGoalsCombinator::GetRankInfos(size_t numOfGoals) {
    // The largest number of cards for each hand.
    constexpr std::pair<Hand, size_t> FiveCombinations[] = {
        {RoyalFlush, 7}, {StraightFlush, 13}, {FullHouse, 8}, {Straight, SIZE_MAX}, {Flush, 13}};
    FreeRandom random;
    if (numOfGoals == 3 || numOfGoals == 4)
        return GetOfOneRank(random.Range(1, 14), numOfGoals);
    std::vector<Hand> hands;
    for (auto [hand, most] : FiveCombinations)
        if (numOfGoals <= most)
            hands.push_back(hand);
    return Get(random.Pick(hands), numOfGoals);
}
