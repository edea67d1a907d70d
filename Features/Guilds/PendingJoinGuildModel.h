#pragma once

#include "Communication/DWebSocket.h"
#include "Model/BaseModel.h"

// The private guilds that the player has asked to join. As long as one of them may answer, a web socket is open. When a guild
// accepts the player, all other requests end.
class PendingJoinGuildModel : public BaseModel<PendingJoinGuildModel> {
public:
    Event<> OnPrivateJoinRequestSent{"join request sent"};
    Event<> OnRequestUpdated{"join request over"};  // open requests have ended, but no guild has accepted the player

    bool IsPendingRequest(int64_t guildId) const;

    // Called by the GuildsModel.
    void SetOpenRequests(const std::vector<int64_t>& guildIds);  // the open requests of a login answer; all others are over
    void SubscribeForBroadcast(int64_t guildId);  // called just before the request is sent
    void OnFailedRequest(int64_t guildId);
    void OnUnansweredRequest(int64_t guildId);  // no answer, but the request may have arrived
    void EndRequests();

    void OnAnswer(const std::string& text);  // an answer from a guild, as JSON

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

private:
    void Listen();

    DWebSocket _webSocket;
    std::vector<int64_t> _waitingGuildIds;
    bool _hasUnansweredRequest = false;  // a request that got no answer may still be accepted
};
