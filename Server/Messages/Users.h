#pragma once

#include "Server/Messages.h"

// What several messages tell about players.

Json DescribeUser(Database& database, int64_t userId);
Json DescribeClock(const Question& question);
Json DescribePendingRewards(Question& question);

Json Success();  // {"success": true}
