#include "Records/LiveEvents/BuyBattlePass.h"
#include "Records/LiveEvents/LiveEventSync.h"
#include "Server/Guilds/Guilds.h"
#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"

namespace {
struct SyncedEvent {
    bool LiveEventSyncRequest::*flag;
    const char* member;
};
// Those whose players don't compete: all of them hear the same.
constexpr SyncedEvent syncedEvents[] = {
    {&LiveEventSyncRequest::syncBalloonHunt, "balloonHunt"},
    {&LiveEventSyncRequest::syncBattlePass, "battlePass"},
    {&LiveEventSyncRequest::syncZoveduzAdivev, "zoveduzAdivev"},
    {&LiveEventSyncRequest::syncBlackJack, "blackJack"},
    {&LiveEventSyncRequest::syncCardMastery, "cardMastery"},
    {&LiveEventSyncRequest::syncCardTreasury, "cardTreasuryOffer"},
    {&LiveEventSyncRequest::syncHappyMeal, "happyMeal"},
    {&LiveEventSyncRequest::syncHiddenGarden, "hiddenGarden"},
    {&LiveEventSyncRequest::syncLuckyGuess, "luckyGuess"},
    {&LiveEventSyncRequest::syncLuckyMail, "luckyMail"},
    {&LiveEventSyncRequest::syncMarket, "market"},
    {&LiveEventSyncRequest::syncPiggyBank, "piggyBank"},
    {&LiveEventSyncRequest::syncRewardRoad, "rewardRoad"},
};

std::optional<LiveEventRun> FindRun(const std::string& name, Question& question) {
    auto run = LiveEvents(question.database).Find(name, question.now);
    if (!run || !run->record.IsObject())
        return std::nullopt;
    ChooseGifts(run->record, question.hasAlbum);
    return run;
}

template <class Offer>
void Describe(std::optional<Offer>& offer, const std::string& name, Question& question) {
    auto run = FindRun(name, question);
    if (!run)
        return;
    FromJson(run->record, offer.emplace(), {.refuseUnknown = true});
    offer->endTimestamp = run->end;
}

Json SyncLiveEvents(Question& question, const LiveEventSyncRequest& request) {
    auto response = Json::Object();
    for (auto& event : syncedEvents) {
        auto run = request.*event.flag ? FindRun(event.member, question) : std::nullopt;
        if (!run)
            continue;
        run->record.Set("id", run->id);
        run->record.Set("endTimestamp", run->end);
        response.Set(event.member, std::move(run->record));
    }
    DescribeCompetitions(question, request, response);
    DescribeTeamEvents(question, request, response);
    DescribeWalkingPath(question, request, response);
    FinishCardGames(question);
    if (request.syncOffers)
        response.Set("offersMsg", Json::Parse(ToJson(DescribeOffers(question))));
    auto clock = Json::Object();
    clock.Set("currentTime", question.now);
    response.Set("serverClock", std::move(clock));
    return response;
}

// Told again at each login until the server knows it. The team gets its gift once.
BuyBattlePassResponse BuyBattlePass(Question& question, const BuyBattlePassRequest& request) {
    auto run = LiveEvents(question.database).Find("battlePass", question.now);
    if (!run || request.endTimestamp != run->end)
        throw Refusal{400};
    bool hadOne = DescribeUser(question, question.userId).battlePassEndTimestamp > question.now;
    question.database.Ask("UPDATE players SET battlePassEndTimestamp = ? WHERE id = ?", {run->end, question.userId});
    Guilds guilds(question);
    if (int64_t guild = guilds.GuildOf(question.userId); guild != 0 && !hadOne)
        guilds.Give(guild, question.userId);
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS liveEventOrders(name TEXT PRIMARY KEY, start INTEGER, end INTEGER, entry INTEGER) WITHOUT ROWID;",
    {MayRunTwice<&SyncLiveEvents>(), CountsOnce<&BuyBattlePass>()});
}  // namespace

OffersMsg DescribeOffers(Question& question) {
    OffersMsg offers;
    Describe(offers.onePlusOneOffer, "onePlusOneOffer", question);
    Describe(offers.threeWayOffer, "threeWayOffer", question);
    return offers;
}
