#pragma once

#include "Records/Login/LoginMessages.h"
#include "Records/User/UserMessages.h"
#include "Server/Messages.h"

// Functions about players that several requests need.

LoginResponse ReadLoginSettings();  // login.json; without a country there, the country of this machine is used
// Returns an id for a new player or team, or null to use the next free one. If players also use other servers, the id is random: the same
// id there would be taken for the same player.
Json ChooseId(const Question& question);
User DescribeUser(Question& question, int64_t userId);  // as other players see the user; also for invented players
User DescribeOwnUser(Question& question);               // with the accounts at other services, which only the player can see
void CheckDocument(std::string_view document);          // refuses a document that is so large that it would slow down the rankings
int32_t CountWonLevels(Question& question, int64_t userId);
std::vector<PendingReward> DescribePendingRewards(Question& question);
OffersMsg DescribeOffers(Question& question);  // that are running now
std::optional<PuzzleCollectionMsg> DescribeCollection(Question& question);
void DescribeCompletions(Database& database, int64_t userId, UserStatMsg& stats);  // numbers of completed pictures and albums
void FinishCardGames(Question& question);  // finishes those that are over
void DescribeLeagues(Question& question, GetFullProfileResponse& profile);
std::map<int64_t, Json> FindWinners(Database& database);  // numbers of first places by player, such as {"cupWon": 2}
