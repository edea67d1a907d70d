#include "Engine/Frame/Pace.h"

#include <gtest/gtest.h>

namespace {
// A screen on which a sign always sways.
struct Home {
    Pace pace;
    float sign = 0, coin = 0;
    int seconds = 0;  // on a clock, each a letter of its own

    int See(int frames, float coinSpeed = 0, bool isTouched = false) {
        int last = 0;
        for (int i = 0; i < frames; ++i) {
            DrawList list;
            auto add = [&](float x) { list.AddQuad({}, {{x, 0}, {x + 100, 100}}, 0xFFFFFFFF); };
            add(sign += i % 60 < 30 ? 0.5f : -0.5f);
            add(coin += coinSpeed);
            for (seconds += i % 60 == 0; static_cast<int>(list.Pieces().size()) < 2 + seconds % 2;)
                add(500);
            last = pace.FramesToStay(list, true, isTouched, 1 / 60.0f);
        }
        return last;
    }
};
}  // namespace

TEST(Pace, SignsThatSwayDoWithHalfThePicturesUntilSomebodyTouchesOrSomethingMoves) {
    Home home;
    EXPECT_EQ(home.See(60), 1);
    EXPECT_EQ(home.See(300), 2);
    EXPECT_EQ(home.See(2, 20), 1);  // a coin flies
    EXPECT_EQ(home.See(50), 1);
    EXPECT_EQ(home.See(100), 2);
    EXPECT_EQ(home.See(1, 0, true), 1);
    EXPECT_EQ(home.See(200), 1);
    EXPECT_EQ(home.See(120), 2);
}

TEST(Pace, WhereNothingChangesAThirdWillDo) {
    Pace pace;
    int frames = 0;
    for (int i = 0; i < 20; ++i)
        frames = pace.FramesToStay({}, false, false, 1 / 60.0f);
    EXPECT_EQ(frames, 1);
    for (int i = 0; i < 20; ++i)
        frames = pace.FramesToStay({}, false, false, 1 / 60.0f);
    EXPECT_EQ(frames, 3);
    EXPECT_EQ(pace.FramesToStay({}, false, true, 0.05f), 1);
}
