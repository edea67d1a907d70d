#include "Engine/Input/Input.h"
#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Engine/Singletons/SceneNodePool.h"
#include "Engine/Tweens/SpeedUp.h"
#include "Engine/Tweens/TweenExtensions.h"

#include <gtest/gtest.h>

namespace {
struct Service : ActorSingletonPersistent<Service> {
    int value = 0;
};
}  // namespace

TEST(ActorSingletonPersistent, KeepsOnlyFirstInstance) {
    World world;
    auto first = SceneObject::Create("first")->Add<Service>();
    first->value = 7;
    SceneObject::Create("second")->Add<Service>();
    EXPECT_EQ(Service::Instance().value, 7);
    EXPECT_EQ(world.SceneRoot().ChildCount(), 0);  // the first one has moved to the persistent root, the second one is gone
    first->Object().Destroy();
    EXPECT_EQ(Service::Instance().value, 0);
    EXPECT_EQ(Service::Instance().Object().Name(), "Service (Singleton)");
}

TEST(SceneNodePool, ReusesReleasedObjects) {
    World world;
    auto holder = SceneObject::Create("holder");
    SceneNodePool pool("Vfx/IceBurst", holder);
    pool.InitDefault(2);
    EXPECT_EQ(holder->ChildCount(), 2);
    auto first = pool.Get(), second = pool.Get();
    EXPECT_TRUE(first->IsActive() && second->IsActive() && first != second);
    EXPECT_EQ(holder->ChildCount(), 2);
    pool.Release(first);
    EXPECT_FALSE(first->IsActive());
    EXPECT_THROW(pool.Release(first), std::logic_error);
    first->Destroy();  // destroyed by other code than the pool
    EXPECT_TRUE(pool.Get()->IsActive());
}

TEST(Timer, TicksOnceForALongFrame) {
    World world;
    int ticks = 0;
    auto& timer = KilnTimerSingleton::Instance();
    timer.SecondsTick.Subscribe(timer, [&] { ++ticks; });
    for (auto [seconds, expected] : {std::pair{0.6f, 0}, {0.6f, 1}, {2.5f, 2}, {0.2f, 2}, {0.2f, 3}}) {
        world.Step(seconds);
        EXPECT_EQ(ticks, expected) << seconds;
    }
}

TEST(MainThreadUtil, RunsCallbacksLaterAndInOrder) {
    struct Owner : Trackable {
        std::string story;
    } owner;
    World world;
    auto tell = [&](const char* what) { return Callback<>(owner, [&owner, what] { owner.story += what; }); };
    MainThreadUtil::Invoke(tell("d"), 0.25f);
    MainThreadUtil::InvokeInFrames(tell("c"), 2);
    MainThreadUtil::InvokeNextFrame(tell("b"));
    MainThreadUtil::Invoke(tell("a"));
    EXPECT_EQ(owner.story, "");
    for (auto expected : {"ab", "abc", "abc", "abcd"}) {
        world.Step(0.1f);
        EXPECT_EQ(owner.story, expected);
    }
}

TEST(SpeedUp, TapSpeedsUpOnlyRegisteredTweens) {
    World world;
    Input::Tap({10, 10});  // this tap opened the presentation
    world.Step(0.1f);
    auto object = SceneObject::Create("coin");
    auto fast = WithSpeedUp(Tween::Scale(object, 2, 10)), slow = Tween::Scale(object, 2, 10);
    auto waiting = AnimationSpeedUpObserver::Instance().StartRoutine([]() -> Routine { co_await WaitForSecondsWithSpeed(2); });
    world.Step(1);
    EXPECT_EQ(AnimationSpeedUpObserver::Instance().TapCount(), 0);
    Input::Tap({10, 10});
    for (int i = 0; i < 11; ++i)
        world.Step(0.1f);
    EXPECT_FALSE(waiting.IsRunning());
    EXPECT_FALSE(fast.IsActive());
    EXPECT_TRUE(slow.IsActive());
}

TEST(TweenExtensions, DynamicMoveAndJumpReachTheirTargets) {
    World world;
    auto card = SceneObject::Create("card"), slot = SceneObject::Create("slot");
    card->SetPosition({0, 0});
    TweenExtensions::DoDynamicMove(card, {0, 0}, slot, 1);
    world.Step(0.5f);
    slot->SetPosition({200, 300});
    world.Step(0.6f);
    EXPECT_EQ(card->Position(), Vector3(200, 300));
    TweenExtensions::DoProperJump(card, {400, 100}, 150, 1, 0.3f, 0.3f);
    float top = 0;
    for (int i = 0; i < 70; ++i) {
        world.Step(0.01f);
        top = std::max(top, card->Position().y);
    }
    EXPECT_NEAR(top, 450, 10);
    EXPECT_LT((card->Position() - Vector3(400, 100)).Length(), 0.01f);
}
