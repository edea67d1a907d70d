#include "Model/Competitions/EventScore.h"

#include "Records/User/User.h"
#include "Services/Preferences/UserKeystore.h"
#include "Utility/Guard.h"
#include "Utility/Json.h"
#include "Utility/Record.h"

namespace {
struct SavedScore {
    int64_t eventId = 0;
    int32_t total = 0;
    int64_t userId = 0;  // two players on the same device may take part in the same event
    RECORD(SavedScore, eventId, total, userId)
};

int64_t OwnId() { return User::Own ? User::Own->id : 0; }
}  // namespace

std::optional<int32_t> EventScore::Find(int64_t eventId) const {
    SavedScore score;
    std::string text = UserKeystore::GetString(_key);
    if (!text.empty())
        Guard("a kept score", [&] { score = FromJson<SavedScore>(text); });

    bool isForEvent = eventId > 0 && score.eventId == eventId && score.userId == OwnId();
    return isForEvent ? std::optional(score.total) : std::nullopt;
}

void EventScore::Set(int64_t eventId, int32_t total) const { UserKeystore::AddString(_key, ToJson(SavedScore{eventId, total, OwnId()})); }

void EventScore::Delete() const { UserKeystore::DeleteKey(_key); }
