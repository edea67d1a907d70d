#include "Records/Competitions/CardGameMessages.h"

#include "Server/CompetitionGroups.h"
#include "Server/Messages/Users.h"

namespace {
constexpr const char *LuckyGuess = "luckyGuess", *BlackJack = "blackJack";

// The id of a run is the time at which it began.
std::optional<CompetitionGroup> Enter(const CompetitionGroups& groups, Question& question, int64_t liveEventId) {
    return groups.Enter(liveEventId, CountWonLevels(question, question.userId));
}

template <const char* const& Event, class Request>
SuccessResponse Update(Question& question, const Request& request) {
    CompetitionGroups groups(question, Event);
    auto group = Enter(groups, question, request.liveEventId);
    if (group)
        groups.Report(group->id, {request.newPoints, request.clientTotalPoints});
    return {group.has_value()};
}

template <const char* const& Event, class Request>
CardGameLeaderboard Fetch(Question& question, const Request& request) {
    CompetitionGroups groups(question, Event);
    CardGameLeaderboard leaderboard;
    auto group = Enter(groups, question, request.liveEventId);
    if (!group)
        return leaderboard;
    auto players = groups.List(*group);
    for (auto& player : players)
        leaderboard.users.push_back(player.user);
    leaderboard.position = static_cast<int32_t>(FindPlace(players, question.userId)) + 1;
    return leaderboard;
}

const MessageFamily messages("", {MayRunTwice<&Update<LuckyGuess, UpdateLuckyGuessPointsRequest>>(),
                                  MayRunTwice<&Fetch<LuckyGuess, FetchLuckyGuessLeaderboardsRequest>>(),
                                  MayRunTwice<&Update<BlackJack, UpdateBlackJackPointsRequest>>(),
                                  MayRunTwice<&Fetch<BlackJack, FetchBlackJackLeaderboardsRequest>>()});
}  // namespace

void FinishCardGames(Question& question) {
    for (auto* event : {LuckyGuess, BlackJack})
        CompetitionGroups(question, event).FinishIfOver();
}
