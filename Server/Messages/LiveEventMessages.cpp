#include "Records/LiveEvents/BuyBattlePass.h"
#include "Records/LiveEvents/LiveEventSync.h"
#include "Server/Guilds/Guilds.h"
#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"

namespace {
// Returns the event that a flag asks for, such as "piggyBank" for "syncPiggyBank". Two flags don't follow this rule.
std::string EventAskedBy(const std::string& flag) {
    if (flag == "syncCardTreasury")
        return "cardTreasuryOffer";
    if (flag == "syncOffers")
        return "offersMsg";

    constexpr std::string_view Start = "sync";
    if (!flag.starts_with(Start) || flag.size() == Start.size())
        return "";
    auto name = flag.substr(Start.size());
    name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
    return name;
}

std::optional<LiveEventRun> FindRun(const std::string& name, RequestContext& context) {
    auto run = LiveEvents(context.database).Find(name, context.now);
    if (!run || !run->record.IsObject())
        return std::nullopt;
    ChooseGifts(run->record, context.hasAlbum);
    return run;
}

template <class Offer>
void Describe(std::optional<Offer>& offer, const std::string& name, RequestContext& context) {
    auto run = FindRun(name, context);
    if (!run)
        return;
    FromJson(run->record, offer.emplace(), {.refuseUnknown = true});
    offer->endTimestamp = run->end;
}

Json DescribeEvent(const std::string& name, RequestContext& context) {
    auto describe = FindEventAnswer(name);
    if (describe)
        return Json::Parse(describe(context));

    auto run = FindRun(name, context);
    if (!run)
        return {};
    run->record.Set("id", run->id);
    run->record.Set("endTimestamp", run->end);
    return std::move(run->record);
}

Json SyncLiveEvents(RequestContext& context, const LiveEventSyncRequest& request) {
    FinishCardGames(context);

    auto response = Json::Object();
    for (auto& flag : request.flags.Items()) {
        if (!flag.AsBool())
            continue;
        auto name = EventAskedBy(flag.Name());
        if (name.empty())
            continue;
        auto event = DescribeEvent(name, context);
        if (!event.IsNull())
            response.Set(name, std::move(event));
    }

    auto clock = Json::Object();
    clock.Set("currentTime", context.now);
    response.Set("serverClock", std::move(clock));
    return response;
}
EVENT_ANSWER(offersMsg, DescribeOffers)
EVENT_RECORD(onePlusOneOffer, OnePlusOneOfferMsg)
EVENT_RECORD(threeWayOffer, ThreeWayOfferMsg)

// The game repeats this request at each login until it gets an answer. The guild gets its gift only once.
BuyBattlePassResponse BuyBattlePass(RequestContext& context, const BuyBattlePassRequest& request) {
    auto run = LiveEvents(context.database).Find("battlePass", context.now);
    if (!run || request.endTimestamp != run->end)
        throw HttpError{400};

    bool hadPass = DescribeUser(context, context.userId).battlePassEndTimestamp > context.now;
    context.database.Query("UPDATE players SET battlePassEndTimestamp = ? WHERE id = ?", {run->end, context.userId});

    Guilds guilds(context);
    int64_t guildId = guilds.GuildOf(context.userId);
    if (guildId != 0 && !hadPass)
        guilds.AddSeasonPassGift(guildId, context.userId);
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS liveEventOrders(name TEXT PRIMARY KEY, start INTEGER, end INTEGER, entry INTEGER) WITHOUT ROWID;",
    {MayRunTwice<&SyncLiveEvents>(), CountsOnce<&BuyBattlePass>()});
}  // namespace

OffersMsg DescribeOffers(RequestContext& context) {
    OffersMsg offers;
    Describe(offers.onePlusOneOffer, "onePlusOneOffer", context);
    Describe(offers.threeWayOffer, "threeWayOffer", context);
    return offers;
}
