#include "Model/Competitions/EventScore.h"

#include "Records/User/User.h"
#include "Services/Preferences/UserKeystore.h"
#include "Utility/Guard.h"
#include "Utility/Json.h"
#include "Utility/Record.h"

namespace {
struct KeptScore {
    int64_t eventId = 0;
    int32_t total = 0;
    int64_t userId = 0;  // two players on the same device may take part in the same event
    RECORD(KeptScore, eventId, total, userId)
};

int64_t OwnId() { return User::Own ? User::Own->id : 0; }
}  // namespace

std::optional<int32_t> EventScore::Find(int64_t eventId) const {
    KeptScore kept;
    if (auto text = UserKeystore::GetString(_key); !text.empty())
        Guard("a kept score", [&] { kept = FromJson<KeptScore>(text); });
    return kept.eventId == eventId && kept.userId == OwnId() && eventId > 0 ? std::optional(kept.total) : std::nullopt;
}

void EventScore::Set(int64_t eventId, int32_t total) const { UserKeystore::AddString(_key, ToJson(KeptScore{eventId, total, OwnId()})); }
