#include "Records/LiveEvents/BuyBattlePass.h"
#include "Records/LiveEvents/LiveEventSync.h"
#include "Server/Guilds/Guilds.h"
#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"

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

std::optional<LiveEventRun> FindRunningEvent(const std::string& name, RequestContext& context) {
    auto run = LiveEvents(context.database).Find(name, context.now);
    if (!run || !run->IsVisible())
        return std::nullopt;
    ReplaceAlbumGifts(run->record, context.hasAlbum);
    return run;
}

// Sets the offer if it is running now.
template <class Offer>
void Describe(std::optional<Offer>& offer, const std::string& name, RequestContext& context) {
    auto run = FindRunningEvent(name, context);
    if (!run)
        return;
    FromJson(run->record, offer.emplace(), {.refuseUnknown = true});
    offer->endTimestamp = run->end;
}

// Returns what the game needs to know about an event, or null if the event isn't running. Some events differ between players, and have a
// function that describes them. All others are described by the calendar.
Json DescribeEvent(const std::string& name, RequestContext& context) {
    auto describeForPlayer = FindEventAnswer(name);
    if (describeForPlayer)
        return Json::Parse(describeForPlayer(context));

    auto event = FindRunningEvent(name, context);
    if (!event)
        return {};

    auto description = std::move(event->record);
    description.Set("id", event->id);
    description.Set("endTimestamp", event->end);
    return description;
}

// Returns all events that the game asks for. Its request has a flag for each of them, such as "syncPiggyBank".
Json SyncLiveEvents(RequestContext& context, const LiveEventSyncRequest& request) {
    // Card games, which are events such as Lucky Guess, end without a request. So store the player's place in those that are over here,
    // because this function is called regularly.
    FinishCardGames(context);
    Population::UpdateSettings();  // from now on, invented players also follow what has changed in events.json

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

    // If the season was extended after its first end, that end is stored and is over now. But the player already had the pass.
    bool hadPass = DescribeUser(context, context.userId).battlePassEndTimestamp > run->start;
    context.database.Query("UPDATE players SET battlePassEndTimestamp = ? WHERE id = ?", {run->end, context.userId});

    Guilds guilds(context);
    int64_t guildId = guilds.GuildOf(context.userId);
    if (guildId != 0 && !hadPass)
        guilds.AddSeasonPassGift(guildId, context.userId);
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS liveEventOrders(name TEXT PRIMARY KEY, start INTEGER, end INTEGER, entry INTEGER, "
    "entryName TEXT DEFAULT '') WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS liveEventRuns(name TEXT PRIMARY KEY, start INTEGER, end INTEGER, entry INTEGER, "
    "entryName TEXT DEFAULT '') WITHOUT ROWID;",
    {MayRunTwice<&SyncLiveEvents>(), CountsOnce<&BuyBattlePass>()});
}  // namespace

OffersMsg DescribeOffers(RequestContext& context) {
    OffersMsg offers;
    Describe(offers.onePlusOneOffer, "onePlusOneOffer", context);
    Describe(offers.threeWayOffer, "threeWayOffer", context);
    return offers;
}
