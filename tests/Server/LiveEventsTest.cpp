#include "Server/LiveEvents.h"

#include <gtest/gtest.h>

TEST(LiveEvents, GiveOtherGiftsOrNoneWithoutAnAlbum) {
    constexpr auto Prizes = R"({"first": {"kind": "pieces", "withoutAlbum": {"kind": "coins"}},
                                "all": [{"kind": "coins"}, {"kind": "pieces", "withoutAlbum": null}]})";
    for (auto [hasAlbum, chosen] : {std::pair(true, R"({"first":{"kind":"pieces"},"all":[{"kind":"coins"},{"kind":"pieces"}]})"),
                                    {false, R"({"first":{"kind":"coins"},"all":[{"kind":"coins"}]})"}}) {
        auto prizes = Json::Parse(Prizes);
        ChooseGifts(prizes, hasAlbum);
        EXPECT_EQ(prizes.ToText(), chosen);
    }
}

TEST(LiveEvents, RefuseASecondAnswerForTheSameEventWithBothFiles) {
    ASSERT_TRUE(EnterEventAnswer("fireflyJar", "Fireflies.cpp", [](Question&) { return std::string(); }));
    try {
        EnterEventAnswer("fireflyJar", "Moths.cpp", [](Question&) { return std::string(); });
        FAIL();
    } catch (const std::logic_error& error) {
        EXPECT_STREQ(error.what(), "answers about events: fireflyJar has one in Fireflies.cpp and one in Moths.cpp");
    }
}
