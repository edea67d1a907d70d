#include "Features/CardGames/LuckyGuessEventModel.h"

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

// Begins the event with a new deck and one open card.
void LuckyGuessState::Begin() {
    Deck = MakeDeck();
    TopCard = Deck.front();
    Deck.erase(Deck.begin());
    AnalyticsTracker::LogEvent("LuckyGuessEventStarted");
}

// The player guesses whether the next card is higher or lower than the open one. Turns over the next card, which then is the open one.
// Skips cards of the same rank, because neither guess would be right.
bool LuckyGuessState::Simulate(LuckyGuessTake take) {
    auto hasOtherRank = [this](auto& card) { return card.Rank != TopCard.Rank; };
    auto nextCard = std::find_if(Deck.begin(), Deck.end(), hasOtherRank);
    if (nextCard == Deck.end()) {
        auto newDeck = MakeDeck();
        Deck.insert(Deck.end(), newDeck.begin(), newDeck.end());
        nextCard = std::find_if(Deck.begin(), Deck.end(), hasOtherRank);
    }

    auto rightGuess = nextCard->Rank > TopCard.Rank ? LuckyGuessTake::Higher : LuckyGuessTake::Lower;
    bool isRight = take == rightGuess;

    PrevTopCard = TopCard;
    TopCard = *nextCard;
    Deck.erase(nextCard);
    ++TotalSimulations;  // number of guesses in this event
    if (isRight)
        ++TotalPoints;
    return isRight;
}

// ---- Game

LuckyGuessEventModel::LuckyGuessEventModel()
    : BaseModel(Names{.currency = RewardType::LuckyGuessClover,
                      .currencySprite = "lucky_guess_progress_bar_icon",
                      .giftSource = RewardSource::LuckyGuess,
                      .title = "LuckyGuess/popup_title",
                      .endsSoonTitle = "LuckyGuess/lucky_guess_near_end_message_title",
                      .endsSoonBody = "LuckyGuess/lucky_guess_near_end_message_body"}) {}

// Called when the player guesses whether the next card is higher or lower (`take`). That costs a clover, the currency of this game. A right
// guess is a point, and enough points bring gifts.
LuckyGuessSimulationResult LuckyGuessEventModel::Simulate(LuckyGuessTake take) {
    auto& state = *State();
    LuckyGuessSimulationResult guess{state.Simulate(take)};
    AddCurrency(-1, RewardSource::LuckyGuessSimulation);
    AnalyticsTracker::LogEvent("LuckyGuessSimulation", {{"result", guess.result}});

    if (guess.result) {
        ++state.MilestonePoints;
        bool isMilestoneReached = state.MilestonePoints >= GetNextMilestonePoints();
        if (isMilestoneReached) {
            state.MilestonePoints = 0;  // points that are left over don't count for the next gift
            guess.milestoneRewards = ClaimMilestone();
            AnalyticsTracker::LogEvent("LuckyGuessMilestone");
        }
        StartRoutine(SendPoint());
    }

    SaveState();
    return guess;
}

int32_t LuckyGuessEventModel::CurrencyEarnedIn(const LevelFinishedArgs& level) const { return level.GetLuckyGuessPoints(); }
const ShopOffer* LuckyGuessEventModel::GetOffer() const {
    auto* settings = SettingsOrNull();
    return settings && settings->luckyOffer ? &*settings->luckyOffer : nullptr;
}
BasicWallet& LuckyGuessEventModel::Wallet() const { return WalletModel::Instance().Wallet().LuckyGuessWallet; }

// ---- Server

void LuckyGuessEventModel::OnSyncResponse(const LiveEventSyncResponse& response) {
    UpdateState(State(), response.Find<LuckyGuessEventMsg>("luckyGuess"));
}

Routine LuckyGuessEventModel::SendPoint() {
    co_await UpdateLuckyGuessPointsRequest{.liveEventId = State()->Id, .newPoints = 1, .clientTotalPoints = State()->TotalPoints}.Send();
}

Routine LuckyGuessEventModel::FetchLeaderboards() {
    AnalyticsTracker::LogEvent("FetchLuckyGuessLeaderboards");
    SetLeaderboard(co_await FetchLuckyGuessLeaderboardsRequest{.liveEventId = State()->Id}.Send());
}

MODEL(LuckyGuessEventModel)
PART_OF_USER_DATA(std::optional<LuckyGuessState>, LuckyGuessState)
LIVE_EVENT(LuckyGuessEventModel, LuckyGuess)
PAYMENT_RESOLVER(LuckyGuessEventModel)
NOTIFICATION_BADGE(
    LuckyGuess, [](auto& badge) { badge.Follow(LuckyGuessEventModel::Instance().ModelUpdated); },
    [] {
        auto& game = LuckyGuessEventModel::Instance();
        return BadgeData{.Amount = game.ShowEvent() ? game.Currency() : 0, .IsRed = false};
    })
