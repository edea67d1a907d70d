#include "Engine/Frame/FrameRateControl.h"

#include <gtest/gtest.h>

namespace {
// A screen on which a sign moves to and fro every second, and a spark blinks. A coin can fly, too.
struct AnimatedScreen {
    FrameRateControl pace;
    float sign = 0, coin = 0;
    int frame = 0;

    // Returns after how many frames the next one is due.
    int Draw(int frames, float coinSpeed = 0, bool isTouched = false) {
        int framesToStay = 0;
        for (int i = 0; i < frames; ++i) {
            MoveSign();
            coin += coinSpeed;

            DrawList list;
            auto addPicture = [&](float x) { list.AddQuad({}, {{x, 0}, {x + 100, 100}}, 0xFFFFFFFF); };
            addPicture(sign);
            addPicture(coin);
            bool isBlinkingPictureShown = frame % 14 < 7;
            if (isBlinkingPictureShown)
                addPicture(500);
            framesToStay = pace.FramesUntilNextDraw(list, /*hasChanged=*/true, isTouched, 1 / 60.0f);
            ++frame;
        }
        return framesToStay;
    }

private:
    // Each second, the sign moves to the side and back.
    void MoveSign() {
        int frameOfSecond = frame % 60;
        if (frameOfSecond < 6)
            sign += 7;
        else if (frameOfSecond >= 20 && frameOfSecond < 26)
            sign -= 7;
    }
};
}  // namespace

TEST(FrameRateControl, SlowMovementHalvesRateUntilTouchOrFastMovement) {
    AnimatedScreen screen;
    EXPECT_EQ(screen.Draw(60), 1);
    screen.Draw(240);
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(screen.Draw(1), 2) << i;
    EXPECT_EQ(screen.Draw(15, 20), 1);  // a coin flies
    EXPECT_EQ(screen.Draw(50), 1);
    EXPECT_EQ(screen.Draw(100), 2);
    EXPECT_EQ(screen.Draw(1, 0, true), 1);
    EXPECT_EQ(screen.Draw(200), 1);
    EXPECT_EQ(screen.Draw(120), 2);
}

TEST(FrameRateControl, UsesThirdOfRateWhenNothingChanges) {
    FrameRateControl pace;
    int frames = 0;
    for (int i = 0; i < 20; ++i)
        frames = pace.FramesUntilNextDraw({}, false, false, 1 / 60.0f);
    EXPECT_EQ(frames, 1);
    for (int i = 0; i < 20; ++i)
        frames = pace.FramesUntilNextDraw({}, false, false, 1 / 60.0f);
    EXPECT_EQ(frames, 3);
    EXPECT_EQ(pace.FramesUntilNextDraw({}, false, true, 0.05f), 1);
}
