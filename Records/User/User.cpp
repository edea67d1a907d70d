#include "Records/User/User.h"

#include "Records/Guilds/GuildInfo.h"
#include "Utility/RecordTypes.h"
#include "Utility/Time/GameTime.h"

const RecordTable& User::Record() {
    static const User defaults;
    static const RecordTable table = defaults.DescribeRecord();
    return table;
}

RecordTable User::DescribeRecord() const {
    return detail::MakeRecordTable(
        "User", nullptr, this,
        "id, username, data, myGuild, battlePassEndTimestamp, facebookId, googleUserId, appleUserId, imgId, frameId, badgeId", id, username,
        data, myGuild, battlePassEndTimestamp, facebookId, googleUserId, appleUserId, imgId, frameId, badgeId);
}

bool User::IsMe() const { return Own && id == Own->id; }
bool User::HasBattlePass() const { return GameTime::UtcNowTimestamp() < battlePassEndTimestamp; }
const User& User::GetProperUserInfo() const { return IsMe() ? *Own : *this; }

// If the player changes the profile, other copies of this user, such as a row in a ranking, must show the new one.
void User::UpdateAsMe() {
    if (!Own)
        return;
    username = Own->username;
    imgId = Own->imgId;
    frameId = Own->frameId;
    badgeId = Own->badgeId;
}

bool User::IsFrameLocked(int32_t newFrameId) const { return newFrameId == BattlePassFrame && !HasBattlePass(); }
