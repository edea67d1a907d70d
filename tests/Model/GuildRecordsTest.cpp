#include "Records/Guilds/GuildRequests.h"
#include "Utility/Json.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

#include <gtest/gtest.h>

TEST(PlayersText, RemovesControlCharactersAndCutsLongTexts) {
    struct Case {
        std::string written, read;
    };
    std::string ninth(139, 'x');
    for (auto& [written, read] : {
             Case{"Hi! <size=900> {1} <3 [b]", "Hi! <size=900> {1} <3 [b]"},
             {"Grüße, 日本 🧶👩‍👧", "Grüße, 日本 🧶👩‍👧"},
             {"one\r\ntwo\tthree\u2028four", "one  two three four"},
             {std::string("a\0b\x7F\x1B[31m", 9), "ab[31m"},
             {"\u202Eevil\u202C \u2066x\u2069\uFEFF", "evil x"},
             {"half \xE2\x82 \xFF \xC0\xAF \xED\xA0\x80 letters", "half     letters"},
             {ninth + "üü", ninth + "ü"},
         }) {
        auto message = FromJson<ChatMessage>(ToJson(ChatMessage{written})).message;
        EXPECT_EQ(message, read);
        EXPECT_EQ(message.wasCleaned, written != read) << read;
    }
    EXPECT_EQ(FromJson<GuildInfo>(R"({"name": "Thirty letters are too many for a name"})").name, "Thirty letters are too m");
}

TEST(GuildMessage, AppearsInChatOnlyWhileRelevant) {
    int64_t now = GameTime::UtcNowTimestamp();
    int64_t lastMonth = TimeUtil::ToUnixTimestamp(GameTime::Now().AddDays(-32));
    GuildMemberInfo leader{.memberType = GuildMemberType::Leader}, coLeader{.memberType = GuildMemberType::CoLeader},
        member{.memberType = GuildMemberType::Member};
    struct Case {
        const char* what;
        bool isShown;
        const char* item;
        int64_t created = 0;
        const GuildMemberInfo* me = nullptr;
        bool canUseAlbum = true;
    };
    for (auto& [what, isShown, item, created, me, canUseAlbum] : {
             Case{"lives, one missing", true, R"({"donationMessage": {"maxDonations": 5, "donators": [1, 2, 3, 4]}})"},
             {"lives, all there", false, R"({"donationMessage": {"maxDonations": 5, "donators": [1, 2, 3, 4, 5]}})"},
             {"lives, nobody yet", true, R"({"donationMessage": {"maxDonations": 5}})"},
             {"shards", true, R"({"collectionDonationMessage": {"maxDonations": 3}})"},
             {"shards without an album", false, R"({"collectionDonationMessage": {"maxDonations": 3}})", 0, nullptr, false},
             {"a request for a leader", true, R"({"pendingJoinRequest": {}})", 0, &leader},
             {"a request for a co-leader", true, R"({"pendingJoinRequest": {}})", 0, &coLeader},
             {"a request for a member", false, R"({"pendingJoinRequest": {}})", 0, &member},
             {"a request for nobody", false, R"({"pendingJoinRequest": {}})"},
             {"a yes", true, R"({"answerPendingRequest": {"accepted": true}})"},
             {"a no", false, R"({"answerPendingRequest": {"accepted": false}})"},
             {"a gift of this month", true, R"({"battlePassMessage": {}})", now},
             {"a gift of an earlier month", false, R"({"battlePassMessage": {}})", lastMonth},
             {"a new role", true, R"({"promoteBroadcastGuildMessage": {"newMemberType": 2}})"},
             {"a text", true, R"({"chatMessage": {"message": "Hi"}})"},
             {"nothing", false, R"({"userMsg": {"id": 4}})"},
         }) {
        auto message = FromJson<GuildMessage>(item);
        message.createdTimestamp = created;
        EXPECT_EQ(message.ShouldInclude(me, canUseAlbum), isShown) << what;
    }
}

TEST(GuildMessage, UpdateNeverRemovesHelpers) {
    DonationMessage request{5, {1, 2, 3}};
    request.Update({5, {1, 2}});
    request.Update({5, {}});
    EXPECT_EQ(request.donators, (std::vector<int64_t>{1, 2, 3}));
    request.Update({5, {4, 1, 2, 3}});
    EXPECT_EQ(request.donators, (std::vector<int64_t>{4, 1, 2, 3}));
}

TEST(GuildMessage, EachPlayerClaimsGiftOnce) {
    BattlePassMessageProto gift{{1, 2}, {}};
    EXPECT_FALSE(gift.CanClaim(3));
    ASSERT_TRUE(gift.CanClaim(2));
    gift.Claim(2);
    EXPECT_FALSE(gift.CanClaim(2));
    EXPECT_TRUE(gift.CanClaim(1));
}
