#include "Records/Competitions/CardGameMessages.h"

#include "Server/CompetitionGroups.h"
#include "Server/Messages/Users.h"

namespace {
constexpr const char *LuckyGuess = "luckyGuess", *BlackJack = "blackJack";

// The id of an event's run is the time at which the run began.
std::optional<CompetitionGroup> FindOrJoin(const CompetitionGroups& groups, RequestContext& context, int64_t liveEventId) {
    return groups.FindOrJoin(liveEventId, CountWonLevels(context, context.userId));
}

// Adds the points that a player has won in a card game. The event is a template parameter, because each kind of request needs a function of
// its own (see `messages`). It refers to one of the constants above, because a template parameter can't be a text.
template <const char* const& Event, class Request>
SuccessResponse Update(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, Event);
    auto group = FindOrJoin(groups, context, request.liveEventId);
    if (group)
        groups.Report(group->id, {request.newPoints, request.clientTotalPoints});
    return {group.has_value()};
}

// Returns the ranking of a card game, and the player's place in it.
template <const char* const& Event, class Request>
CardGameLeaderboard Fetch(RequestContext& context, const Request& request) {
    CompetitionGroups groups(context, Event);
    auto group = FindOrJoin(groups, context, request.liveEventId);
    if (!group)
        return {};

    CardGameLeaderboard leaderboard;
    auto players = groups.ListPlayers(*group);
    for (auto& player : players)
        leaderboard.users.push_back(player.user);
    size_t place = FindPlace(players, context.userId);
    leaderboard.position = static_cast<int32_t>(place) + 1;  // the game counts places from 1
    return leaderboard;
}

const MessageFamily messages("", {MayRunTwice<&Update<LuckyGuess, UpdateLuckyGuessPointsRequest>>(),
                                  MayRunTwice<&Fetch<LuckyGuess, FetchLuckyGuessLeaderboardsRequest>>(),
                                  MayRunTwice<&Update<BlackJack, UpdateBlackJackPointsRequest>>(),
                                  MayRunTwice<&Fetch<BlackJack, FetchBlackJackLeaderboardsRequest>>()});
}  // namespace

void FinishCardGames(RequestContext& context) {
    for (auto* event : {LuckyGuess, BlackJack})
        CompetitionGroups(context, event).FinishIfOver();
}
