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
