#include "Engine/Effects/ColourEffect.h"
#include "Engine/Effects/ImageEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RectMask.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Scene/World.h"
#include "Engine/Tweens/TweenExtensions.h"

#include <gtest/gtest.h>

namespace {
using T = TweenExtensions;

// An object with everything that can be animated, and a target to move to.
struct Toy {
    Ref<SceneObject> object = SceneObject::Create("toy"), goal = SceneObject::Create("goal");
    Ref<AtlasImage> image = object->Add<AtlasImage>();
    Ref<ImageEffect> effect = object->Add<ColourEffect>();
    Ref<RectMask> mask = SceneObject::Create("mask", object)->Add<RectMask>();
    Ref<LayoutElement> element = object->Add<LayoutElement>();
    Ref<RadialLayout> circle = object->Add<RadialLayout>();
    std::vector<int> counted;
};

struct Motion {
    const char* name;
    Tween (*start)(Toy& toy);
};
const Motion motions[] = {
    {"DOFullScale",
     [](Toy& t) {
         return T::DOFullScale(t.object, {2, 2, 1}, 0.5f, 0.5f);
     }},
    {"DoFullScale",
     [](Toy& t) {
         return T::DoFullScale(t.object, {2, 2, 1}, {3, 3, 1}, 0.5f, 0.4f, 0.1f);
     }},
    {"DOSafeFade", [](Toy& t) { return T::DOSafeFade(t.image, 0, 1); }},
    {"DoFullAlpha", [](Toy& t) { return T::DoFullAlpha(t.object, 1, 1, 0), Tween(); }},
    {"DoFill", [](Toy& t) { return T::DoFill(t.image, 0, 1); }},
    {"DoEffectFactor", [](Toy& t) { return T::DoEffectFactor(t.effect, 0, 1); }},
    {"DoPadding",
     [](Toy& t) {
         return T::DoPadding(t.mask, {10, 10, 10, 10}, 1);
     }},
    {"DOPreferredWidth", [](Toy& t) { return T::DOPreferredWidth(t.element, 100, 1); }},
    {"DoSafePreferredHeight", [](Toy& t) { return T::DoSafePreferredHeight(t.element, 100, 1); }},
    {"DoDistance", [](Toy& t) { return T::DoDistance(t.circle, 50, 1); }},
    {"DoStartAngle", [](Toy& t) { return T::DoStartAngle(t.circle, 90, 1); }},
    {"DoMinAngle", [](Toy& t) { return T::DoMinAngle(t.circle, 90, 1); }},
    {"DoMaxAngle", [](Toy& t) { return T::DoMaxAngle(t.circle, 90, 1); }},
    {"DoProperLocalJump",
     [](Toy& t) {
         return T::DoProperLocalJump(t.object, {300, 0}, 100, 2, 0.6f, 0.4f);
     }},
    {"DoProperJump",
     [](Toy& t) {
         return T::DoProperJump(t.object, {300, 0}, 100, 0, 0.6f, 0.4f);
     }},
    {"DoProperJump without height",
     [](Toy& t) {
         return T::DoProperJump(t.object, {300, 0}, 0, 1, 0.6f, 1);
     }},
    {"DoDynamicMove",
     [](Toy& t) {
         return T::DoDynamicMove(t.object, {0, 0}, t.goal, 1);
     }},
    {"DoDynamicJump",
     [](Toy& t) {
         return T::DoDynamicJump(t.object, {0, 0}, t.goal, 100, 2, 1);
     }},
    {"DoCountdown",
     [](Toy& t) {
         return T::DoCountdown(*t.object, 3, 1, {*t.object, [&t](int n) { t.counted.push_back(n); }});
     }},
    {"AnimateProgress",
     [](Toy& t) {
         return T::AnimateProgress(*t.object, 2, 5, 1, {*t.object, [&t](int n) { t.counted.push_back(n); }});
     }},
};
}  // namespace

TEST(TweenExtensions, EndEvenWhenTargetsAreDestroyed) {
    for (auto& [name, start] : motions)
        for (int goesAfter : {0, 1, 5, 100}) {
            World world;
            Toy toy;
            struct : RoutineOwner {
            } watcher;
            auto waiting = watcher.StartRoutine([tween = start(toy)]() -> Routine { co_await tween; });
            for (int step = 0; step < 12; ++step) {
                if (step == goesAfter)
                    toy.object->Destroy();
                if (step == goesAfter + 2)
                    toy.goal->Destroy();
                world.Step(0.1f);
            }
            EXPECT_FALSE(waiting.IsRunning()) << name << ", target gone after " << goesAfter << " steps";
            EXPECT_EQ(Tween::Count(), 0) << name << ", target gone after " << goesAfter << " steps";
        }
}

TEST(TweenExtensions, ReachTheirEndValues) {
    World world;
    Toy toy;
    toy.goal->SetPosition({500, 700});
    auto play = [&](Tween tween) {
        for (int i = 0; i < 11; ++i)
            world.Step(0.1f);
        EXPECT_FALSE(tween.IsActive());
    };
    play(T::DOFullScale(toy.object, {2, 2, 1}, 0.5f, 0.5f));
    EXPECT_EQ(toy.object->LocalScale(), Vector3(1, 1, 1));
    play(T::DoFullScale(toy.object, {2, 2, 1}, {3, 3, 1}, 0.5f, 0.5f));
    EXPECT_EQ(toy.object->LocalScale(), Vector3(3, 3, 1));
    play(T::DoDynamicJump(toy.object, {0, 0}, toy.goal, 100, 0, 1));
    EXPECT_LT((toy.object->Position() - toy.goal->Position()).Length(), 0.01f);
    play(T::DoCountdown(*toy.object, 3, 1, {*toy.object, [&](int n) { toy.counted.push_back(n); }}));
    EXPECT_EQ(toy.counted, (std::vector{1, 2, 3}));
    toy.counted.clear();
    play(T::AnimateProgress(*toy.object, 2, 4, 1, {*toy.object, [&](int n) { toy.counted.push_back(n); }}));
    EXPECT_EQ(toy.counted, (std::vector{2, 3, 4}));
}

TEST(PanelRectExtensions, FindPointsOnRotatedAndScaledPanel) {
    World world;
    auto panel = SceneObject::Create("panel");
    panel->SetSize({200, 100});
    panel->SetPivot({0, 0});
    panel->SetPosition({500, 300});
    panel->SetLocalScale(2);
    EXPECT_EQ(PanelRectExtensions::GetWorldRect(*panel), (Rect{{500, 300}, {900, 500}}));
    EXPECT_EQ(PanelRectExtensions::GetWorldPositionOnRect(*panel, {-3, 0.25f}), Vector3(500, 350));
    panel->SetLocalDegrees({0, 0, 90});
    struct Case {
        AnchorPosition anchor;
        Vector3 place;
    };
    for (auto [anchor, place] : {Case{AnchorPosition::TopLeft, {300, 300}},
                                 {AnchorPosition::TopCenter, {300, 500}},
                                 {AnchorPosition::BottomRight, {500, 700}},
                                 {AnchorPosition::LeftCenter, {400, 300}},
                                 {AnchorPosition::Center, {400, 500}},
                                 {AnchorPosition(20), {500, 300}}})
        EXPECT_LT((TutorialUtil::GetAnchorPosition(*panel, anchor) - place).Length(), 0.01f) << NameOf(anchor);
    PanelRectExtensions::ApplyAnchorPreset(*panel, Align::LowerCenter);
    EXPECT_EQ(panel->AnchorMin(), (Vector2{0.5f, 0}));
}
