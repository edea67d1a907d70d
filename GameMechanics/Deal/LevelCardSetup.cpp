#include "GameMechanics/Deal/LevelCardSetup.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Contains.h"

#include <algorithm>

void LevelCardSetup::EnsureDeckSize(SolitaireEngine& engine, RankDeck& deck) {
    if (deck.empty())
        AddNewDeck(engine, deck);
}

void LevelCardSetup::AddNewDeck(SolitaireEngine& engine, RankDeck& deck) {
    List<CardRankInfo, 52> newDeck;
    SuitHelper::AppendFullDeck(newDeck);
    engine.RandomnessProvider.Shuffle(newDeck);
    deck.insert(deck.begin(), newDeck.begin(), newDeck.end());
}

namespace {
// Keep the order of all random numbers: saved seeds must reproduce the same deal.
class Deal {
public:
    Deal(SolitaireEngine& engine, LevelSettingsBoard& board) : _engine(engine), _board(board), _random(engine.RandomnessProvider) {}

    // Gives every card of the table a rank, and returns the ranks that are left for the stock. Rigged cards come first, because the level
    // file says which ranks they need.
    RankDeck Run() {
        LevelCardSetup::EnsureDeckSize(_engine, _deck);

        auto riggedCards = PopulateRiggedCards();
        for (auto* card : riggedCards)
            AssignRiggedCard(*card);
        for (auto& card : _board.RiggedDeck)
            if (card.isRigged && card.CardType == CardType::Regular)
                AssignRiggedCard(card);
        AssignedRiggedOnParentCard();  // cards whose rank must fit a card that covers them

        PopulateRemainingCards();
        return std::move(_deck);
    }

private:
    using Cards = List<CardSettingsInfo*, 16>;

    // Cards of the table with the same RankConnectedPairId. They get the same rank.
    struct ConnectedCards {
        int32_t id;
        Cards cards;
    };

    static CardSettingsInfo* AsCard(TableElementSettings& element) {
        return element.ElementType == TableElementType::Card ? &static_cast<CardSettingsInfo&>(element) : nullptr;
    }

    void RemoveRank(const CardRankInfo& rank) {
        auto found = std::find(_deck.begin(), _deck.end(), rank);
        if (found != _deck.end())
            _deck.erase(found);
    }

    CardRankInfo Pop() {
        LevelCardSetup::EnsureDeckSize(_engine, _deck);
        auto rank = _deck.back();
        _deck.pop_back();
        return rank;
    }

    List<int, 13> ShuffledRanks() {
        List<int, 13> ranks;
        for (int rank = 1; rank <= 13; ++rank)
            ranks.push_back(rank);
        _random.Shuffle(ranks);
        return ranks;
    }

    static void RigRank(CardSettingsInfo& card, int rank) {
        card.RiggedType = RiggedType::OnlyRank;
        if (!card.RiggedCard)
            card.RiggedCard.emplace();
        card.RiggedCard->Rank = rank;
    }

    // Returns all rigged cards of the table. Chooses the ranks of those that depend on other cards.
    Cards PopulateRiggedCards() {
        Cards riggedCards, wastePlayableCards;
        std::vector<ConnectedCards> groups;
        for (auto& element : _board.allTableObjects) {
            auto* card = AsCard(*element);
            if (!card || !card->isRigged)
                continue;

            riggedCards.push_back(card);
            if (card->RiggedType == RiggedType::WastePlayable)
                wastePlayableCards.push_back(card);
            if (card->RiggedType == RiggedType::RankConnected)
                AddToGroup(*card, groups);
        }

        RigConnectedCards(groups);
        if (!wastePlayableCards.empty())
            RigWastePlayableCard(wastePlayableCards);
        return riggedCards;
    }

    static void AddToGroup(CardSettingsInfo& card, std::vector<ConnectedCards>& groups) {
        auto group = std::find_if(groups.begin(), groups.end(), [&](auto& other) { return other.id == card.RankConnectedPairId; });
        if (group == groups.end())
            group = groups.insert(groups.end(), {card.RankConnectedPairId, {}});
        group->cards.push_back(&card);
    }

    // Gives every group a random rank, each a different one, until all 13 are used.
    void RigConnectedCards(const std::vector<ConnectedCards>& groups) {
        List<int, 13> unusedRanks;
        for (auto& group : groups) {
            if (unusedRanks.empty())
                unusedRanks = ShuffledRanks();
            int rank = unusedRanks.front();
            unusedRanks.erase(unusedRanks.begin());
            for (auto* card : group.cards)
                RigRank(*card, rank);
        }
    }

    // Gives the first card of the waste pile a random rank, and the given cards, which are already rigged, ranks that fit it.
    void RigWastePlayableCard(const Cards& cards) {
        int rank = ShuffledRanks().front();
        if (auto* firstCard = FindFirstWasteCard()) {
            firstCard->isRigged = true;
            firstCard->RiggedType = RiggedType::OnlyRank;
            firstCard->RiggedCard = CardRankInfo{rank};
        }

        bool isAbove = true;
        for (auto* card : cards) {
            card->RiggedType = RiggedType::OnlyRank;
            card->RiggedCard = CardRankInfo{isAbove ? SuitHelper::NextRank(rank) : SuitHelper::PrevRank(rank)};
            isAbove = !isAbove;
        }
    }

    // Returns the card of the rigged deck that is drawn first. Makes sure that it is a regular card, which has a rank: moves one to the
    // top, or adds one if the deck is empty. Returns null if the deck has only other cards.
    CardSettingsInfo* FindFirstWasteCard() {
        auto& deck = _board.RiggedDeck;
        if (deck.empty()) {
            deck.push_back(CardSettingsInfo::CreateDefaultSettings(CardType::Regular));
            return &deck.back();
        }

        // Each regular card changes places with the top card, so the lowest one is on top in the end. Keep this order: saved seeds must
        // reproduce the same deal.
        bool hasRegularCard = false;
        for (size_t i = deck.size(); i-- > 0;) {
            if (deck[i].CardType != CardType::Regular)
                continue;
            hasRegularCard = true;
            if (i + 1 != deck.size())
                std::swap(deck[i], deck.back());
        }
        return hasRegularCard ? &deck.back() : nullptr;
    }

    // Chooses a rank from the deck that meets the card's condition, and removes it from the deck.
    void AssignRiggedCard(CardSettingsInfo& card) {
        LevelCardSetup::EnsureDeckSize(_engine, _deck);
        auto wanted = card.RiggedCard.value_or(CardRankInfo());
        switch (card.RiggedType) {
        case RiggedType::RankAndSuit: RemoveRank(wanted); break;
        case RiggedType::OnlySuit: AssignRankOfSuit(card, wanted.CardSuit); break;
        case RiggedType::OnlyRank: AssignMatchingRank(card, [&](const CardRankInfo& rank) { return rank.Rank == wanted.Rank; }); break;
        case RiggedType::OnlyColor: AssignRankOfColor(card); break;
        default: break;
        }
    }

    void AssignRankOfSuit(CardSettingsInfo& card, CardSuit suit) {
        AssignMatchingRank(card, [&](const CardRankInfo& rank) { return rank.CardSuit == suit; });
    }

    // Gives a red or black card a random suit of this colour. If the deck has no card of this suit left, takes the other suit.
    void AssignRankOfColor(CardSettingsInfo& card) {
        if (card.riggedColor == CardColor::Mixed)  // the card keeps the rank of the level file
            return;

        auto& suits = card.riggedColor == CardColor::Red ? CardUtil::RedCards : CardUtil::BlackCards;
        auto suit = *_random.GetRandom(suits);
        bool hasSuit = std::any_of(_deck.begin(), _deck.end(), [&](auto& rank) { return rank.CardSuit == suit; });
        if (!hasSuit)
            suit = suit == suits[0] ? suits[1] : suits[0];
        AssignRankOfSuit(card, suit);
    }

    // Gives the card a random rank of the deck that meets the condition. Adds a new deck if there is none.
    template <class Condition>
    void AssignMatchingRank(CardSettingsInfo& card, Condition isMatching) {
        auto candidates = FindRanks(isMatching);
        if (candidates.empty()) {
            LevelCardSetup::AddNewDeck(_engine, _deck);
            candidates = FindRanks(isMatching);
        }
        if (candidates.empty())
            return;

        card.RiggedCard = *_random.GetRandom(candidates);
        card.RiggedType = RiggedType::RankAndSuit;
        RemoveRank(*card.RiggedCard);
    }

    template <class Condition>
    List<CardRankInfo, 16> FindRanks(Condition isMatching) const {
        List<CardRankInfo, 16> ranks;
        for (auto& rank : _deck)
            if (isMatching(rank))
                ranks.push_back(rank);
        return ranks;
    }

    CardSettingsInfo* FindCard(int32_t id) {
        for (auto& element : _board.allTableObjects)
            if (element->Id == id)
                return AsCard(*element);
        return nullptr;
    }

    // Gives each card with isRiggedOnParent a rank that fits a card that covers it.
    void AssignedRiggedOnParentCard() {
        for (auto& element : _board.allTableObjects) {
            auto* card = AsCard(*element);
            if (card && card->CardType == CardType::Regular && card->isRiggedOnParent)
                RigOnParent(*card);
        }
    }

    // Makes sure that the player can play this card directly after one of the cards that cover it (a parent): their ranks become
    // neighbours.
    void RigOnParent(CardSettingsInfo& card) {
        Cards parents;
        for (int32_t id : card.BlockedBy) {
            auto* parent = FindCard(id);
            if (parent && parent->CardType == CardType::Regular)
                parents.push_back(parent);
        }
        if (parents.empty())
            return;

        // Usually the covered card gets a rank that fits the parent. If the covered card has a fixed rank, the parent gets one that fits
        // it. So the source is the card that has a rank, and the target the one that gets it.
        auto hasFixedRank = [](const CardSettingsInfo& other) { return other.isRigged && other.RiggedType == RiggedType::RankAndSuit; };
        auto* parent = *_random.GetRandom(parents);
        auto* source = parent;
        auto* target = &card;
        if (hasFixedRank(card)) {
            std::swap(source, target);
        } else if (!hasFixedRank(*parent)) {
            parent->isRigged = true;
            parent->RiggedType = RiggedType::RankAndSuit;
            parent->RiggedCard = Pop();
        }

        auto neighbours = FindNeighbours(source->RiggedCard->Rank);
        // Don't change a target that is rigged in any way, for example only to a colour. Don't check this earlier: saved seeds depend on
        // the rank that the parent has got above.
        if (neighbours.empty() || target->isRigged)
            return;
        target->isRigged = true;
        target->RiggedType = RiggedType::RankAndSuit;
        target->RiggedCard = *_random.GetRandom(neighbours);
        RemoveRank(*target->RiggedCard);
    }

    // Returns the cards of the remaining deck whose rank is one above or below.
    List<CardRankInfo, 8> FindNeighbours(int rank) const {
        List<CardRankInfo, 8> neighbours;
        for (auto suit : SuitHelper::AllSuits) {
            for (int neighbourRank : {SuitHelper::PrevRank(rank), SuitHelper::NextRank(rank)}) {
                CardRankInfo neighbour{neighbourRank, suit};
                bool isInDeck = Contains(_deck, neighbour);
                if (isInDeck)
                    neighbours.push_back(neighbour);
            }
        }
        return neighbours;
    }

    // Creates all elements of the level. Cards that aren't rigged get the next ranks of the deck.
    void PopulateRemainingCards() {
        int index = 0;
        for (auto& settings : _board.allTableObjects) {
            auto* element = TableElementFactory::CreateTableElement(*settings, _engine);
            if (!element)
                throw std::runtime_error("an element of the level can't be made");

            _engine.TableController.AddElement(*element);
            element->CardIndex = index++;
            _engine.TableElementIdGenerator.AddExistingId(element->Id);

            auto* card = element->AsCard();
            auto* cardWithRank = card ? card->AsRanked() : nullptr;
            if (cardWithRank && !card->SettingsInfo.isRigged)
                cardWithRank->SetRank(Pop());
        }
    }

    SolitaireEngine& _engine;
    LevelSettingsBoard& _board;
    CardRandomnessProvider& _random;
    RankDeck _deck;
};
}  // namespace

RankDeck LevelCardSetup::Init(SolitaireEngine& engine, LevelSettingsInput& level) { return Deal(engine, level.Board).Run(); }
