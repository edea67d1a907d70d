#include "GameMechanics/Deal/LevelCardSetup.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/TableElementFactory.h"

#include <algorithm>

void LevelCardSetup::EnsureDeckSize(SolitaireEngine& engine, RankDeck& deck) {
    if (deck.empty())
        AddNewDeck(engine, deck);
}

void LevelCardSetup::AddNewDeck(SolitaireEngine& engine, RankDeck& deck) {
    List<CardRankInfo, 52> fresh;
    SuitHelper::AppendFullDeck(fresh);
    engine.RandomnessProvider.Shuffle(fresh);
    deck.insert(deck.begin(), fresh.begin(), fresh.end());
}

namespace {
// Keep the order of all random numbers: saved seeds must reproduce the same deal.
class Deal {
public:
    Deal(SolitaireEngine& engine, LevelSettingsBoard& board) : _engine(engine), _board(board), _random(engine.RandomnessProvider) {}

    RankDeck Run() {
        LevelCardSetup::EnsureDeckSize(_engine, _deck);
        auto rigged = PopulateRiggedCards();
        for (auto* card : rigged)
            AssignRiggedCard(*card);
        for (auto& card : _board.RiggedDeck)
            if (card.isRigged && card.CardType == CardType::Regular)
                AssignRiggedCard(card);
        AssignedRiggedOnParentCard();
        PopulateRemainingCards();
        return std::move(_deck);
    }

private:
    using Cards = List<CardSettingsInfo*, 16>;

    static CardSettingsInfo* AsCard(TableElementSettings& element) {
        return element.ElementType == TableElementType::Card ? &static_cast<CardSettingsInfo&>(element) : nullptr;
    }

    void Take(const CardRankInfo& rank) {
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

    Cards PopulateRiggedCards() {
        Cards rigged, wastePlayable;
        struct Group {
            int32_t id;
            Cards cards;
        };
        std::vector<Group> groups;
        for (auto& element : _board.allTableObjects) {
            auto* card = AsCard(*element);
            if (!card || !card->isRigged)
                continue;
            rigged.push_back(card);
            if (card->RiggedType == RiggedType::WastePlayable)
                wastePlayable.push_back(card);
            if (card->RiggedType != RiggedType::RankConnected)
                continue;
            auto group = std::find_if(groups.begin(), groups.end(), [&](auto& g) { return g.id == card->RankConnectedPairId; });
            if (group == groups.end())
                group = groups.insert(groups.end(), {card->RankConnectedPairId, {}});
            group->cards.push_back(card);
        }
        List<int, 13> ranks;  // every group gets a different rank, until all 13 are used
        for (auto& group : groups) {
            if (ranks.empty())
                ranks = ShuffledRanks();
            int rank = ranks.front();
            ranks.erase(ranks.begin());
            for (auto* card : group.cards)
                RigRank(*card, rank);
        }
        if (!wastePlayable.empty())
            RigWastePlayableCard(wastePlayable);
        return rigged;
    }

    // Gives the first card of the waste pile a random rank, and the given cards ranks that fit it.
    void RigWastePlayableCard(const Cards& cards) {
        int rank = ShuffledRanks().front();
        auto& deck = _board.RiggedDeck;
        bool hasFirst = deck.empty();
        if (deck.empty()) {
            deck.push_back(CardSettingsInfo::CreateDefaultSettings(CardType::Regular));
        } else {
            for (size_t i = deck.size(); i-- > 0;)
                if (deck[i].CardType == CardType::Regular) {
                    if (i + 1 != deck.size())
                        std::swap(deck[i], deck.back());
                    hasFirst = true;
                }
        }
        if (hasFirst) {
            auto& first = deck.back();
            first.isRigged = true;
            first.RiggedType = RiggedType::OnlyRank;
            first.RiggedCard = CardRankInfo{rank};
        }
        bool isAbove = true;
        for (auto* card : cards) {
            card->RiggedType = RiggedType::OnlyRank;
            card->RiggedCard = CardRankInfo{isAbove ? SuitHelper::NextRank(rank) : SuitHelper::PrevRank(rank)};
            isAbove = !isAbove;
        }
    }

    void AssignRiggedCard(CardSettingsInfo& card) {
        LevelCardSetup::EnsureDeckSize(_engine, _deck);
        auto wanted = card.RiggedCard.value_or(CardRankInfo());
        List<CardRankInfo, 16> candidates;
        auto collect = [&](auto fits) {
            candidates.clear();
            for (auto& rank : _deck)
                if (fits(rank))
                    candidates.push_back(rank);
        };
        auto ofSuit = [&](CardSuit suit) { return [suit](const CardRankInfo& rank) { return rank.CardSuit == suit; }; };
        auto suit = wanted.CardSuit;
        bool byRank = false;
        switch (card.RiggedType) {
        case RiggedType::RankAndSuit: Take(wanted); return;
        case RiggedType::OnlySuit: collect(ofSuit(suit)); break;
        case RiggedType::OnlyRank: byRank = true; break;
        case RiggedType::OnlyColor: {
            if (card.riggedColor == CardColor::Mixed)
                return;
            auto& suits = card.riggedColor == CardColor::Red ? CardUtil::RedCards : CardUtil::BlackCards;
            suit = *_random.GetRandom(suits);
            collect(ofSuit(suit));
            if (candidates.empty()) {
                suit = suits[suit == suits[0]];
                collect(ofSuit(suit));
                card.RiggedType = RiggedType::RankAndSuit;
            }
            break;
        }
        default: return;
        }
        auto ofRank = [&](const CardRankInfo& rank) { return rank.Rank == wanted.Rank; };
        if (byRank)
            collect(ofRank);
        if (candidates.empty()) {
            LevelCardSetup::AddNewDeck(_engine, _deck);
            byRank ? collect(ofRank) : collect(ofSuit(suit));
        }
        if (candidates.empty())
            return;
        card.RiggedCard = *_random.GetRandom(candidates);
        card.RiggedType = RiggedType::RankAndSuit;
        Take(*card.RiggedCard);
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
            if (!card || card->CardType != CardType::Regular || !card->isRiggedOnParent || card->BlockedBy.empty())
                continue;
            Cards parents;
            for (int32_t id : card->BlockedBy)
                if (auto* parent = FindCard(id); parent && parent->CardType == CardType::Regular)
                    parents.push_back(parent);
            if (parents.empty())
                continue;
            auto* parent = *_random.GetRandom(parents);
            auto isFixed = [](const CardSettingsInfo& c) { return c.isRigged && c.RiggedType == RiggedType::RankAndSuit; };
            auto *source = parent, *target = card;
            if (isFixed(*card)) {
                std::swap(source, target);
            } else if (!isFixed(*parent)) {
                parent->isRigged = true;
                parent->RiggedType = RiggedType::RankAndSuit;
                parent->RiggedCard = Pop();
            }
            List<CardRankInfo, 8> neighbours;
            for (auto suit : SuitHelper::AllSuits)
                for (int rank : {SuitHelper::PrevRank(source->RiggedCard->Rank), SuitHelper::NextRank(source->RiggedCard->Rank)})
                    if (CardRankInfo neighbour{rank, suit}; std::find(_deck.begin(), _deck.end(), neighbour) != _deck.end())
                        neighbours.push_back(neighbour);
            if (neighbours.empty() || target->isRigged)
                continue;
            target->isRigged = true;
            target->RiggedType = RiggedType::RankAndSuit;
            target->RiggedCard = *_random.GetRandom(neighbours);
            Take(*target->RiggedCard);
        }
    }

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
            if (auto* ranked = card ? card->AsRanked() : nullptr; ranked && !card->SettingsInfo.isRigged)
                ranked->SetRank(Pop());
        }
    }

    SolitaireEngine& _engine;
    LevelSettingsBoard& _board;
    CardRandomnessProvider& _random;
    RankDeck _deck;
};
}  // namespace

RankDeck LevelCardSetup::Init(SolitaireEngine& engine, LevelSettingsInput& level) { return Deal(engine, level.Board).Run(); }
