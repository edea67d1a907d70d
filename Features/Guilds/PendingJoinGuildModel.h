#pragma once

#include "Communication/DWebSocket.h"
#include "Model/BaseModel.h"

// Which private guilds the player has asked to join. As long as one may answer, a line to the server is open; the first yes ends
// all other requests.
class PendingJoinGuildModel : public BaseModel<PendingJoinGuildModel> {
public:
    Event<> OnPrivateJoinRequestSent{"join request sent"};
    Event<> OnRequestUpdated{"join request over"};  // without a guild

    bool IsPendingRequest(int64_t guildId) const;

    // Told by the GuildsModel.
    void TakeRequests(const std::vector<int64_t>& guildIds);  // that a login knows; of the others it has told the answers
    void SubscribeForBroadcast(int64_t guildId);  // just before the server is asked
    void OnFailedRequest(int64_t guildId);
    void OnUnansweredRequest(int64_t guildId);  // it may have arrived all the same
    void EndRequests();

    void OnAnswer(const std::string& text);  // of such a guild, as JSON

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

private:
    void Listen();

    DWebSocket _webSocket;
    std::vector<int64_t> _waitingGuildIds;
    bool _mayHearMore = false;  // of a request that the server hasn't confirmed
};
