#pragma once

#include "Records/Login/LoginMessages.h"
#include "Records/User/UserMessages.h"
#include "Server/Messages.h"

// Functions about players that several requests need.

LoginResponse ReadLoginSettings();  // reads login.json; if it has no country, uses the country of this machine
// Returns an id for a new player or team, or null to use the next free one. If players also use other servers, the id is random: the same
// id there would be taken for the same player.
Json ChooseId(const RequestContext& context);
User DescribeUser(RequestContext& context, int64_t userId);  // as other players see the user; also for invented players
User DescribeOwnUser(RequestContext& context);               // with the accounts at other services, which only the player can see
void CheckDocument(std::string_view document);               // refuses a document that is so large that reading it would delay others
int32_t CountWonLevels(RequestContext& context, int64_t userId);
// Stores how many levels the player has won by the saved document, because reading all documents for each ranking takes long. Levels that
// were won on other servers count, too.
void CountSavedLevels(RequestContext& context);
std::vector<PendingReward> DescribePendingRewards(RequestContext& context);
OffersMsg DescribeOffers(RequestContext& context);  // returns the offers that are running now
std::optional<PuzzleCollectionMsg> DescribeCollection(RequestContext& context);
void DescribeCompletions(Database& database, int64_t userId, UserStatMsg& stats);  // sets the numbers of completed pictures and albums
void FinishCardGames(RequestContext& context);  // stores the player's places in card games that are over
void DescribeLeagues(RequestContext& context, GetFullProfileResponse& profile);
std::map<int64_t, Json> FindWinners(Database& database);  // returns the numbers of first places by player, such as {"cupWon": 2}
