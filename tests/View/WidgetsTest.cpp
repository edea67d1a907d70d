/*
 * Tests a toggle, a progress bar, a toast and the overlap functions on their own, without a level
 * around them. Each test builds its own World and, where something moves, steps it by hand, so a
 * fixed number of steps stands for a fixed time. Many of the checks sit right at a limit: a value
 * equal to a mark, a swipe just too short, rectangles that share an edge.
 */
#include "Engine/Input/Input.h"
#include "Engine/Scene/World.h"
#include "Engine/Sound/Sound.h"
#include "View/Common/ProgressBarWithPeriods.h"
#include "View/Common/Toast.h"
#include "View/Common/ToggleControl.h"
#include "View/Common/UIOverlap.h"

#include <gtest/gtest.h>

TEST(ToggleControl, SwitchesByItsKnobAndBySwipes) {
    Sound::UseNoDevice();
    World world;
    auto object = SceneObject::FromTemplate("UI/Common/Toggle", world.SceneRoot());
    auto toggle = object->Get<ToggleControl>();
    std::string heard;
    // One string records number, order and direction of the events, so an extra or missing one
    // shows up in the comparison.
    toggle->OnToggle.Subscribe(*toggle, [&heard](ToggleControl&, bool isOn) { heard += isOn ? "on " : "off "; });
    auto rest = [&] {
        for (int i = 0; i < 40; ++i)
            world.Step(0.02f);
    };
    rest();
    auto middle = object->WorldRect().Centre();
    // Moves in ten parts from middle + from by way, slightly off the horizontal: swipe(60, -90)
    // runs from 90 left of the middle to 30 left of it.
    auto swipe = [&](float way, float from = 0) {
        auto start = middle + Vector2{from, 0};
        Input::Press(0, start);
        for (int i = 1; i <= 10; ++i)
            Input::Move(0, start + Vector2{way * static_cast<float>(i) / 10, 3});
        Input::Release(0, start + Vector2{way, 3});
        rest();
    };
    Input::Tap(middle + Vector2{80, 0});  // beside the knob
    EXPECT_FALSE(toggle->IsOn());
    // The knob is on the left while the toggle is off.
    Input::Tap(middle - Vector2{60, 0});
    rest();
    EXPECT_TRUE(toggle->IsOn());
    EXPECT_GT(toggle->toggle->LocalPosition().x, 0);
    swipe(150);  // it is on already
    swipe(-150);
    swipe(20);  // too short
    toggle->SetIsOn(false);
    // Only swipe(-150) added an entry after the tap's "on". SetIsOn(false) adds none, as the
    // toggle is off by then.
    EXPECT_EQ(heard, "on off ");
    swipe(60, -90);  // begins and ends on the knob
    EXPECT_EQ(heard, "on off on ");
}

TEST(ProgressBarWithPeriods, ShowsAMarkOnceItIsPassed) {
    World world;
    auto bar = SceneObject::Create("bar", world.SceneRoot())->Add<ProgressBarWithPeriods>();
    bar->slider = bar->Object().Add<Slider>();
    for (int i = 0; i < 3; ++i)
        bar->separators.push_back(SceneObject::Create("mark", bar->Object())->Add<AtlasImage>());
    auto shown = [&] {
        int count = 0;
        for (auto& mark : bar->separators)
            count += mark->Object().IsActive();
        return count;
    };
    // The second mark appears between 0.5 and 0.51, so a value equal to a mark has not passed it
    // yet. Going back to 0 hides the marks again.
    for (auto [value, marks] : {std::pair{0.5f, 1}, {0.51f, 2}, {0.0f, 0}, {1.0f, 3}}) {
        bar->SetValue(value);
        EXPECT_EQ(shown(), marks) << value;
    }
    bar->SetValue(0.2f);
    // The ten steps cover 0.5 seconds, the delay and most of the tween. A tween that started from
    // the 0.2 of the time it was made would pull the bar back below 0.6.
    bar->DoValue(1, 0.5f).Delay(0.1f);
    bar->SetValue(0.6f);  // it has gone on before the tween begins
    for (int i = 0; i < 10; ++i) {
        world.Step(0.05f);
        EXPECT_GE(bar->slider->Value(), 0.6f);
    }
}

TEST(Toast, AppearsAtRequestedPlace) {
    World world;
    struct Case {
        ToastPlace place;
        float from, to;  // parts of the screen's height
    };
    for (auto [place, from, to] :
         {Case{ToastPlace::Bottom, 0.05f, 0.4f}, {ToastPlace::Middle, 0.4f, 0.6f}, {ToastPlace::Top, 0.6f, 0.95f}}) {
        Toast::Show("message", 1, place);
        for (int i = 0; i < 20; ++i)
            world.Step(0.02f);
        auto toasts = world.PersistentRoot().FindAllInSubtree<Toast>();
        // Still one after the second and third Show, so a new toast must not pile up on the one
        // before.
        ASSERT_EQ(toasts.size(), 1u);
        auto rect = toasts.front()->Object().WorldRect();
        // Heights grow upwards: a toast at the bottom has to lie between 96 and 768.
        EXPECT_GT(rect.min.y, from * 1920);
        EXPECT_LT(rect.max.y, to * 1920);
    }
}

TEST(UIOverlap, ExcludesObjectsThatOnlyTouch) {
    Rect room{{0, 0}, {10, 10}};
    // Shared edges count as contained, unlike in Overlaps below.
    EXPECT_TRUE(UIOverlap::Contains(room, room));
    EXPECT_FALSE(UIOverlap::Contains(room, Rect{{5, 5}, {10.5f, 8}}));
    World world;
    auto a = SceneObject::Create("a", world.SceneRoot()), b = SceneObject::Create("b", world.SceneRoot());
    a->SetSize({10, 10});
    b->SetSize({10, 10});
    // Exactly one width to the right, so the two share an edge but no area; at {9, 9} they share a
    // corner of 1 by 1.
    b->SetLocalPosition(a->LocalPosition() + Vector3{10, 0});
    EXPECT_FALSE(UIOverlap::Overlaps(*a, *b));
    b->SetLocalPosition(a->LocalPosition() + Vector3{9, 9});
    EXPECT_TRUE(UIOverlap::Overlaps(*a, *b));
    auto corner = a->WorldRect();
    // The lower corner belongs to the rectangle and the upper one does not, so a point on the edge
    // between two neighbours lies in just one of them.
    EXPECT_TRUE(UIOverlap::IsPositionInsideRect(*a, corner.min));
    EXPECT_FALSE(UIOverlap::IsPositionInsideRect(*a, corner.max));
}
