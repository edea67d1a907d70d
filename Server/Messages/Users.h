#pragma once

#include "Records/Login/LoginMessages.h"
#include "Records/User/UserMessages.h"
#include "Server/Messages.h"

// What several messages tell about players.

LoginResponse ReadLoginSettings();  // login.json, and the country where the machine stands unless it names one
// For a new player or team. Players go from one server to another, and what has the same id there would be taken for theirs. Null: the
// next one will do.
Json ChooseId(const Question& question);
User DescribeUser(Question& question, int64_t userId);  // as others see one, also an invented one
User DescribeOwnUser(Question& question);               // with the accounts of outside services, which are nobody else's business
void CheckDocument(std::string_view document);          // refuses what would keep everybody waiting in the rankings
int32_t CountWonLevels(Question& question, int64_t userId);
std::vector<PendingReward> DescribePendingRewards(Question& question);
OffersMsg DescribeOffers(Question& question);  // those that run
std::optional<PuzzleCollectionMsg> DescribeCollection(Question& question);
void DescribeCompletions(Database& database, int64_t userId, UserStatMsg& stats);  // of pictures and albums
void FinishCardGames(Question& question);  // those that are over
void DescribeLeagues(Question& question, GetFullProfileResponse& profile);
std::map<int64_t, Json> FindWinners(Database& database);  // how often who came first: {"cupWon": 2}
