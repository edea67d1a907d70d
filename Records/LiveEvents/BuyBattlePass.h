#pragma once

#include "Records/BaseServerRequest.h"

struct BuyBattlePassResponse {
    RECORD(BuyBattlePassResponse)
};

// The player has paid for the Season Pass that ends then.
struct BuyBattlePassRequest : BaseServerRequest<BuyBattlePassRequest, BuyBattlePassResponse> {
    static constexpr std::string_view Url = "/battle_pass/buy";
    int64_t endTimestamp = 0;
    RECORD(BuyBattlePassRequest, endTimestamp)
};
