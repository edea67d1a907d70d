#pragma once

#include "Records/BaseServerRequest.h"

struct BuyBattlePassResponse {
    RECORD(BuyBattlePassResponse)
};

// Reports that the player has bought the Season Pass that ends at endTimestamp.
struct BuyBattlePassRequest : BaseServerRequest<BuyBattlePassRequest, BuyBattlePassResponse> {
    static constexpr std::string_view Url = "/battle_pass/buy";
    int64_t endTimestamp = 0;
    RECORD(BuyBattlePassRequest, endTimestamp)
};
