#include "Engine/Scene/World.h"
#include "Engine/Tweens/Tween.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {
struct Card : Component {
    std::string* story;

    void Log(const char* what) { *story += what; }
    Routine Fly() {
        Finally landed([this] { Log("landed "); });
        Log("fly ");
        co_await Seconds(1);
        Log("arrived ");
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("on purpose");
    }
    Answer<int> Count() {
        co_await NextFrame();
        co_return 7;
    }
};

struct Coroutines : testing::Test {
    World world;
    std::string story;
    Ref<Card> card = Make("card");
    Ref<Card> table = Make("table");

    Ref<Card> Make(const char* name) {
        auto made = SceneObject::Create(name)->Add<Card>();
        made->story = &story;
        return made;
    }
    void Steps(int count, float seconds = 0.1f) {
        for (int i = 0; i < count; ++i)
            world.Step(seconds);
    }
};
}  // namespace

TEST_F(Coroutines, RunToFirstWaitInsideStartRoutine) {
    auto flight = card->StartRoutine(card->Fly());
    EXPECT_EQ(story, "fly ");
    Steps(11);
    EXPECT_EQ(story, "fly arrived landed ");
    EXPECT_FALSE(flight.IsRunning());
}

TEST_F(Coroutines, CallerContinuesWhenAwaitedRoutineIsStopped) {
    struct Case {
        const char* name;
        void (*end)(Card&);
    };
    for (auto [name, end] : {Case{"destroyed", [](Card& c) { c.Object().Destroy(); }},
                             {"switched off", [](Card& c) { c.Object().SetActive(false); }},
                             {"disabled", [](Card& c) { c.SetEnabled(false); }},
                             {"removed", [](Card& c) { c.Remove(); }},
                             {"stopped", [](Card& c) { c.StopRoutines(); }}}) {
        SCOPED_TRACE(name);
        story.clear();
        auto other = Make("other");
        table->StartRoutine([this, other]() -> Routine {
            co_await other->Fly();
            story += "on ";
        });
        Steps(2);
        end(*other);
        EXPECT_EQ(story, "fly landed ");  // at once, while the routine still has its object
        Steps(1);
        EXPECT_EQ(story, "fly landed on ");
    }
    EXPECT_EQ(Routines::Count(), 0u) << Routines::Describe();
}

TEST_F(Coroutines, ExceptionsReachCallerOrGuard) {
    table->StartRoutine([this]() -> Routine {
        try {
            co_await card->Fail();
        } catch (const std::runtime_error& error) {
            story += error.what();
        }
        if (!co_await Guard("flight", card->Fail()))
            story += ", guarded, ";
        story += std::to_string(co_await card->Count());
    });
    auto alone = card->StartRoutine(card->Fail());
    table->StartRoutine([this, alone]() -> Routine {
        co_await alone;
        story += "woken ";
    });
    Steps(5);
    EXPECT_EQ(story, "on purposewoken , guarded, 7");
}

TEST_F(Coroutines, EndAtNextWaitAfterDestroyingTheirObject) {
    table->StartRoutine([this]() -> Routine {
        co_await card->StartRoutine([this]() -> Routine {
            Finally done([this] { story += "cut "; });
            card->Object().Destroy();
            story += "after ";
            co_await NextFrame();
            story += "never ";
        });
        story += "table";
    });
    Steps(2);
    EXPECT_EQ(story, "after cut table");
}

TEST_F(Coroutines, ContinueWhenAwaitedTweenEndsOrIsKilled) {
    auto& object = card->Object();
    auto wait = [this](Tween tween, const char* name) {
        table->StartRoutine([this, tween, name]() -> Routine {
            co_await tween;
            story += name;
        });
    };
    wait(Tween::Scale(object, 2, 0.15f), "done ");
    auto killed = Tween::Move(object, {9, 9}, 5);
    wait(killed, "killed ");
    auto endless = Tween::Scale(object, 2, 0.5f).Loop(-1);
    wait(endless, "ended with its target ");
    Steps(1);
    killed.Kill();
    Steps(1);
    EXPECT_EQ(story, "killed done ");
    object.Destroy();
    Steps(1);
    EXPECT_EQ(story, "killed done ended with its target ");
    EXPECT_EQ(Tween::Count(), 0);
}
