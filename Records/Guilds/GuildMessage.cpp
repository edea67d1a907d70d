#include "Records/Guilds/GuildMessage.h"

#include "Utility/Contains.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

bool DonationMessage::HasDonated(int64_t userId) const { return Contains(donators, userId); }

void DonationMessage::Update(const DonationMessage& donation) {
    if (donators.size() < donation.donators.size())
        donators = donation.donators;
}

bool BattlePassMessageProto::CanClaim(int64_t userId) const {
    return Contains(availableUserIds, userId) && !Contains(claimedUserIds, userId);
}

bool GuildMessage::IsOpenRequest() const {
    return (donationMessage && donationMessage->IsOpen()) || (collectionDonationMessage && collectionDonationMessage->IsOpen());
}

// A message in the team chat can ask the other members for help, or offer them a gift. Notes that this user has helped or taken the gift.
// Returns false if the user can't, for example because it has done so before.
bool GuildMessage::AddParticipant(int64_t userId) {
    if (battlePassMessage && battlePassMessage->CanClaim(userId)) {
        battlePassMessage->Claim(userId);
        return true;
    }

    if (!IsOpenRequest() || userMsg.id == userId)
        return false;

    auto& request = donationMessage ? donationMessage : collectionDonationMessage;
    if (request->HasDonated(userId))
        return false;
    request->donators.push_back(userId);
    return true;
}

// Returns whether the team chat shows this message to the player. Requests disappear once they are fulfilled, and only leaders see who
// wants to join the team.
bool GuildMessage::ShouldInclude(const GuildMemberInfo* me, bool canUseAlbum) const {
    if (donationMessage)
        return donationMessage->IsOpen();
    if (pendingJoinRequest)
        return me && (me->IsLeader() || me->IsCoLeader());
    if (answerPendingRequest && !answerPendingRequest->accepted)
        return false;
    if (battlePassMessage)  // the chat shows a gift until the end of the month
        return TimeUtil::DatesAreInSameMonth(TimeUtil::UnixTimeStampToDateTime(createdTimestamp), GameTime::Now());
    if (promoteBroadcastGuildMessage)
        return true;
    if (collectionDonationMessage)
        return canUseAlbum && collectionDonationMessage->IsOpen();
    return answerPendingRequest || chatMessage;
}
