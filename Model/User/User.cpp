#include "Model/User/User.h"

#include "Model/Guilds/GuildInfo.h"
#include "Model/User/UserIdManager.h"
#include "Model/User/UserModel.h"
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

bool User::IsMe() const { return id == UserIdManager::UserId(); }
bool User::HasBattlePass() const { return GameTime::UtcNowTimestamp() < battlePassEndTimestamp; }
const User& User::GetProperUserInfo() const { return IsMe() ? UserModel::Instance().Me : *this; }

void User::UpdateAsMe() {
    auto& me = UserModel::Instance().Me;
    username = me.username;
    imgId = me.imgId;
    frameId = me.frameId;
    badgeId = me.badgeId;
}

bool User::IsFrameLocked(int32_t newFrameId) const {
    constexpr int32_t BattlePassFrame = 1389;
    return newFrameId == BattlePassFrame && !HasBattlePass();
}
