#pragma once

#include "Records/BaseServerRequest.h"
#include "Utility/Json.h"

#include <optional>

// What the server says about the events that were asked for, and its clock. Each event reads its own record from its own
// member, so one that makes no sense harms none of the others.
struct LiveEventSyncResponse {
    Json members;

    // Nothing when the server has none for this player. Throws what can't be read.
    template <class T>
    std::optional<T> Find(std::string_view member) const {
        auto* found = members.IsObject() ? members.Find(member) : nullptr;
        if (!found || found->IsNull())
            return std::nullopt;
        T value;
        FromJson(*found, value, {.anyCase = true});
        return value;
    }
};

struct LiveEventSyncRequest : BaseServerRequest<LiveEventSyncRequest, Json> {
    static constexpr std::string_view Url = "/live_events/sync";

    bool syncBalloonHunt = false, syncBattlePass = false, syncZoveduzAdivev = false, syncBlackJack = false, syncCardMastery = false,
         syncCardTreasury = false, syncCarRace = false, syncCookieRush = false, syncHappyMeal = false, syncHiddenGarden = false,
         syncKittyEvent = false, syncLuckyGuess = false, syncLuckyMail = false, syncMarket = false, syncOffers = false,
         syncPiggyBank = false, syncRewardRoad = false, syncSolitaireCup = false, syncSolitaireLeague = false, syncTeamBattle = false,
         syncWalkingPath = false;
    RECORD(LiveEventSyncRequest, syncBalloonHunt, syncBattlePass, syncZoveduzAdivev, syncBlackJack, syncCardMastery, syncCardTreasury,
           syncCarRace, syncCookieRush, syncHappyMeal, syncHiddenGarden, syncKittyEvent, syncLuckyGuess, syncLuckyMail, syncMarket,
           syncOffers, syncPiggyBank, syncRewardRoad, syncSolitaireCup, syncSolitaireLeague, syncTeamBattle, syncWalkingPath)
};
