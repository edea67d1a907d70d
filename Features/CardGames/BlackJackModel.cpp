#include "Features/CardGames/BlackJackModel.h"

#include "Communication/RestService.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Model/Payments/PaymentResolverOrder.h"
#include "Model/UserDataOrder.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"

#include <algorithm>

// ---- Cards

void BlackJackState::Begin() {
    Deck = MakeDeck();
    AnalyticsTracker::LogEvent("BlackJackEventStarted");
}

int32_t BlackJackState::CurrentSum() const {
    constexpr int32_t MaxRank = 10;
    int32_t sum = 0;
    for (auto& card : Table)
        sum += std::min(card.Rank, MaxRank);
    return sum;
}

int32_t BlackJackState::GetPointsBySum(int32_t sum) const {
    for (auto& row : settings->points)
        if (row.Sum == sum)
            return row.Points;
    return sum;
}

// Deals one card to the player. The target sum ends the round and wins, a higher sum loses. Below that, the player may go on or stop.
BlackJackDeal BlackJackState::Deal() {
    if (Deck.empty())
        Deck = MakeDeck();
    auto card = Deck.back();
    Deck.pop_back();
    Table.push_back(card);
    ++TotalSimulations;  // number of dealt cards in this event

    int32_t sum = CurrentSum();
    auto status = BlackJackDealStatus::Continue;
    if (sum == settings->targetPoints)
        status = BlackJackDealStatus::BlackJack;
    else if (sum > settings->targetPoints)
        status = BlackJackDealStatus::Lost;

    if (status != BlackJackDealStatus::Continue)
        Table.clear();
    return {card, status, sum};
}

// The player stops and gets points for the cards on the table.
BlackJackDeal BlackJackState::CashOut() {
    int32_t sum = CurrentSum();
    Table.clear();
    return {std::nullopt, BlackJackDealStatus::BlackJack, sum};  // the status of every win, not only of the target sum
}

// Makes sure that the next card has this rank. If the deck has no such card left, first adds a new deck.
void BlackJackState::PutOnTop(int32_t rank) {
    auto hasRank = [=](auto& card) { return card.Rank == rank; };
    auto card = std::find_if(Deck.begin(), Deck.end(), hasRank);
    if (card == Deck.end()) {
        auto newDeck = MakeDeck();
        Deck.insert(Deck.end(), newDeck.begin(), newDeck.end());
        card = std::find_if(Deck.begin(), Deck.end(), hasRank);
    }
    std::rotate(card, card + 1, Deck.end());  // to the end, from where cards are dealt
}

// ---- Game

BlackJackModel::BlackJackModel()
    : BaseModel(Names{.currency = RewardType::BlackJackCurrency,
                      .currencySprite = "black_jack_points",
                      .giftSource = RewardSource::BlackJack,
                      .title = "BlackJack/popup_title",
                      .endsSoonTitle = "BlackJack/black_jack_ending_soon_title",
                      .endsSoonBody = "BlackJack/black_jack_ending_soon_body"}) {}

// The player pays a chip for the next card.
BlackJackSimulationResult BlackJackModel::Deal() {
    auto deal = State()->Deal();
    AddCurrency(-1, RewardSource::BlackJackSimulation);
    AnalyticsTracker::LogEvent("BlackJackSimulation", {{"result", static_cast<int>(deal.Status)}});
    return AddPointsAndClaimMilestones(deal);
}

BlackJackSimulationResult BlackJackModel::CashOut() { return AddPointsAndClaimMilestones(State()->CashOut()); }

// Adds the points of a deal, and gives the rewards of all milestones that the player reaches with them. The points that are
// left over count for the next milestone.
BlackJackSimulationResult BlackJackModel::AddPointsAndClaimMilestones(BlackJackDeal deal) {
    auto& state = *State();
    bool hasWon = deal.Status == BlackJackDealStatus::BlackJack;
    int32_t points = hasWon ? state.GetPointsBySum(deal.Sum) : 0;
    state.TotalPoints += points;
    state.MilestonePoints += points;

    BlackJackSimulationResult result{deal, {}};
    while (state.MilestonePoints >= GetNextMilestonePoints()) {
        int32_t index = state.MilestoneIndex;
        int32_t neededPoints = GetNextMilestonePoints();
        AnalyticsTracker::LogEvent("ClaimBlackJackMilestone", {{"milestoneIndex", index}});
        state.MilestonePoints -= neededPoints;
        result.milestoneRewards.push_back({ClaimMilestone(), index, neededPoints});
    }

    if (points > 0)
        StartRoutine(SendPoints(points));
    SaveState();
    return result;
}

// Prepares the round in which the tutorial lets the player take two cards and then stop. A jack counts 10, so the sum is 18: a good moment
// to stop.
void BlackJackModel::RigForTutorial() {
    constexpr int32_t DealtCards = 2;
    bool canPayCards = Currency() >= DealtCards;  // each card costs a chip
    if (!canPayCards)
        AddCurrency(DealtCards, RewardSource::BlackJackTutorial);

    // Begin with an empty table.
    auto& state = *State();
    state.Deck.insert(state.Deck.end(), state.Table.begin(), state.Table.end());
    state.Table.clear();

    constexpr int32_t Eight = 8, Jack = 11;
    state.PutOnTop(Eight);
    state.PutOnTop(Jack);  // is dealt first
    SaveState();
}

int32_t BlackJackModel::CurrencyEarnedIn(const LevelFinishedArgs& level) const { return level.GetBlackJackPoints(); }
const ShopOffer* BlackJackModel::GetOffer() const {
    auto* settings = SettingsOrNull();
    return settings && settings->blackJackOffer ? &*settings->blackJackOffer : nullptr;
}
BasicWallet& BlackJackModel::Wallet() const { return WalletModel::Instance().Wallet().BlackJackWallet; }

// ---- Server

void BlackJackModel::OnSyncResponse(const LiveEventSyncResponse& response) {
    UpdateState(State(), response.Find<BlackJackEventMsg>("blackJack"));
}

Routine BlackJackModel::SendPoints(int32_t newPoints) {
    co_await UpdateBlackJackPointsRequest{.liveEventId = State()->Id, .newPoints = newPoints, .clientTotalPoints = State()->TotalPoints}
        .Send();
}

Routine BlackJackModel::FetchLeaderboards() {
    AnalyticsTracker::LogEvent("FetchBlackJackLeaderboards");
    SetLeaderboard(co_await FetchBlackJackLeaderboardsRequest{.liveEventId = State()->Id}.Send());
}

MODEL(BlackJackModel)
PART_OF_USER_DATA(std::optional<BlackJackState>, BlackJackState)
LIVE_EVENT(BlackJackModel, BlackJack)
PAYMENT_RESOLVER(BlackJackModel)
NOTIFICATION_BADGE(
    BlackJack, [](auto& badge) { badge.Follow(BlackJackModel::Instance().ModelUpdated); },
    [] {
        auto& game = BlackJackModel::Instance();
        return BadgeData{.Amount = game.ShowEvent() ? game.Currency() : 0, .IsRed = false};
    })
