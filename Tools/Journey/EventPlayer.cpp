#include "EventPlayer.h"

#include "Engine/Singletons/MainThreadUtil.h"
#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Features/CookieRush/CookieRushModel.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "Features/LuckyMail/LuckyMailModel.h"
#include "Features/Market/MarketModel.h"
#include "Features/RewardRoad/RewardRoadModel.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Features/WalkingPath/WalkingPathModel.h"
#include "Records/Guilds/GuildInfo.h"

#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

// Where players take part with it; otherwise 0.
static int64_t TeamOf(const Competition& event) {
    return dynamic_cast<const TeamCompetition*>(&event) && TeamCompetition::HasTeam() ? User::Own->GetProperGuild()->id : 0;
}

void EventPlayer::VisitAll() {
    Compete();
    CollectFromPass();
    CrossPond();
    ShowFavoriteColor();
    OpenLetters();
    PopBalloons();
    PlayCards();
    WalkOnTheRoad();
    FollowTrail();
    VisitMarket();
    for (auto& visit : EventVisit::All())
        while (visit.value(*this)) {
        }
    _device.Settle();
}

// ---- against others

void EventPlayer::Compete() {
    auto& cup = SolitaireCupModel::Instance();
    auto& race = CarRaceModel::Instance();
    auto& rush = CookieRushModel::Instance();
    auto& yarn = KittyEventModel::Instance();
    auto& fight = TeamBattleModel::Instance();
    auto& league = SolitaireLeagueModel::Instance();
    for (int32_t chest = 0; yarn.Record() && chest < std::ssize(yarn.TeamRewards()); ++chest)
        yarn.ClaimReward(chest);
    _device.Settle();
    std::initializer_list<Competition*> all{&cup, &race, &rush, &yarn, &fight, &league};
    for (auto* event : all)
        Finish(*event);
    _device.Settle();  // the next one may come with the answer
    for (Competition* event : std::initializer_list<Competition*>{&cup, &yarn, &fight})
        if (event->Stage() == CompetitionStage::Offered)
            event->SetShownFirstTime(true);
    yarn.TryJoinIfNeeded();
    fight.TryJoinIfNeeded();
    for (MatchedCompetition* event : std::initializer_list<MatchedCompetition*>{&race, &rush})
        if (event->Stage() == CompetitionStage::Offered)
            MainThreadUtil::Run(event->Join());
    if (league.ShouldJoin())
        MainThreadUtil::Run(league.JoinEvent());
    _device.Settle();
    for (auto* event : all)
        Remember(*event);
}

void EventPlayer::Remember(const Competition& event) {
    if (event.IsJoined() && !event.IsFinished())
        _joined[&event] = {event.Record()->ScoreId(), event.EndTimestamp(), TeamOf(event)};
}

// Whoever took part hears how it has ended, however late.
void EventPlayer::Finish(Competition& event) {
    auto record = event.Record();
    auto joined = _joined.find(&event);
    bool isOver = event.IsFinished();
    if (joined != _joined.end()) {
        auto [id, end, team] = joined->second;
        bool isHeard = record && record->ScoreId() == id;
        bool hasLeft = team != TeamOf(event);  // and what was won with it
        bool hasStruck = _device.BadLuck && _device.BadLuck->HasStruck();
        if (!isHeard && !hasLeft && !hasStruck && _device.Now() > end)
            throw std::runtime_error(Compose("nobody says how event ", id, " has ended"));
        if ((isHeard && isOver) || hasLeft)
            _joined.erase(joined);
    }
    if (!event.FinishEvent().rewards.empty())
        _receipts.Enter("the prize", record->id);
}

// ---- won levels

void EventPlayer::CollectFromPass() {
    auto& pass = BattlePassModel::Instance();
    if (!pass.IsActive())
        return;
    pass.SetShownFirstTime();
    pass.AutoClaimAndSave();
    for (int step = 0; step < pass.CurrentRewardIndex(); ++step) {
        if (pass.CanClaimFreeReward(step))
            _receipts.Enter("gift of the pass", pass.Pass()->id, step);
        if (pass.CanClaimPremiumReward(step))
            _receipts.Enter("paid gift of the pass", pass.Pass()->id, step);
        pass.ClaimFreeReward(step);
        pass.ClaimPremiumReward(step);
    }
}

void EventPlayer::CrossPond() {
    auto& path = WalkingPathModel::Instance();
    if (path.HasUpdate())
        path.OnShown();
    if (!path.IsUnlocked() || !path.CanJoin())
        return;
    path.MarkAsShown();
    path.Join();
    _device.Settle();
}

void EventPlayer::ShowFavoriteColor() {
    if (auto& mastery = CardsMasteryModel::Instance(); mastery.IsActive()) {
        mastery.SetShownFirstTime();
        mastery.ClaimReached();
    }
}

// ---- games

// Stops while it is good, and mends a sock only where that costs nothing.
void EventPlayer::OpenLetters() {
    constexpr int Enough = 4;
    auto& mail = LuckyMailModel::Instance();
    if (!mail.CanClaim() || mail.HasClaimedAny() || !mail.StartLuckyMail())
        return;
    while (!mail.IsReachedEnd() && mail.Info()->CurrentIndex < Enough) {
        if (mail.DrawReward().RewardType == RewardType::LuckyDrawFail && (mail.GetRevivePrice() > 0 || !mail.OnContinue()))
            return mail.GiveUp();
        mail.MoveToNextSlot();
    }
    mail.ClaimRewards();
}

void EventPlayer::PopBalloons() {
    auto& hunt = BalloonHuntModel::Instance();
    while (hunt.IsActive()) {
        hunt.OnShow();
        if (hunt.ShouldStartNewTemplate())
            hunt.StartNewTemplate();
        if (!hunt.State()->PopUnlocked && (!_allowance.CanSpare(hunt.PopPrice()) || !hunt.BuyPop()))
            return;
        for (auto balloons = hunt.State()->BallonIds; int32_t balloon : balloons)
            if (hunt.Pop(balloon))
                break;
    }
}

void EventPlayer::PlayCards() {
    auto& guesses = LuckyGuessEventModel::Instance();
    while (guesses.IsActive() && guesses.Currency() > 0)
        guesses.Simulate(guesses.State()->TopCard.Rank < 7 ? LuckyGuessTake::Higher : LuckyGuessTake::Lower);
    auto& cards = BlackJackModel::Instance();
    while (cards.IsActive() && cards.Currency() > 0) {
        auto deal = cards.Deal().result;
        if (deal.Status == BlackJackDealStatus::Continue && deal.Sum >= 15)
            cards.CashOut();
    }
}

void EventPlayer::WalkOnTheRoad() {
    auto& road = RewardRoadModel::Instance();
    while (road.IsActive() && _allowance.WatchVideo(VideoAdsPlacement::RewardRoad))
        if (int place = road.State()->currentMilestoneIndex; road.CompletedMilestone(place))
            _receipts.Enter("gift of the road", road.State()->id, place);
}

// ---- offers

void EventPlayer::FollowTrail() {
    auto& trail = CardTreasuryOfferModel::Instance();
    while (trail.IsActive()) {
        int place = *trail.Offer()->FindPlace(0);
        auto slot = trail.Offer()->Slot(place);
        if (slot.IsRealMoneyOffer()) {
            if (!_allowance.Buy(slot.productId))
                return;
            continue;
        }
        if (slot.coinPrice > 0 && !_allowance.CanSpare(slot.coinPrice))
            return;
        if (slot.videoAd && !_allowance.WatchVideo(VideoAdsPlacement::JungleOffer))
            return;
        trail.BuyNextOffer(place);
    }
}

void EventPlayer::VisitMarket() {
    auto& market = MarketModel::Instance();
    if (!market.Show())
        return;
    market.OnShown();
    for (auto* tier : market.CurrentTemplate()->Tiers())
        for (auto& item : *tier)
            while (item.coins > 0 && market.GetAvailable(item) > 0 && _allowance.CanSpare(item.coins))
                market.BuyForCoins(item);
}
