#include "Engine/Scene/World.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>

#include <random>

// Actors start, stop, await, destroy, disable, reparent and kill each other from inside every callback. The test doesn't care about the
// result. It only checks that memory stays valid and that every wait ends.
namespace {
struct Crowd {
    std::mt19937 random;
    std::vector<Ref<SceneObject>> objects;
    int depth = 0;

    int Pick(int count) { return static_cast<int>(random() % count); }
    Ref<SceneObject> Any() { return objects[Pick(static_cast<int>(objects.size()))]; }
};
Crowd* crowd = nullptr;

struct Actor : Component {
    void OnCreated() override { ChangeSomething(); }
    void OnEnabled() override { ChangeSomething(); }
    void OnStarted() override { ChangeSomething(); }
    void OnUpdate() override { ChangeSomething(); }
    void OnDisabled() override { ChangeSomething(); }
    void OnDestroyed() override { ChangeSomething(); }

    Routine RunRandomSteps(int depth) {
        Finally done([this] { ChangeSomething(); });
        for (int i = 0; i < 4; ++i) {
            ChangeSomething();
            switch (crowd->Pick(6)) {
            case 0: co_await NextFrame(); break;
            case 1: co_await Seconds(0.05); break;
            case 2: co_await MakeTween(); break;
            case 3:
                if (auto other = crowd->Any(); other && depth < 3)
                    if (auto actor = other->Find<Actor>())
                        co_await actor->RunRandomSteps(depth + 1);
                break;
            case 4:
                if (auto other = crowd->Any(); other && depth < 3)
                    if (auto actor = other->Find<Actor>())
                        co_await actor->StartRoutine(actor->RunRandomSteps(depth + 1));
                break;
            default:
                if (crowd->Pick(4) == 0)
                    throw std::runtime_error("on purpose");
            }
        }
    }

    Tween MakeTween() {
        auto tween = Tween::Sequence().Append(Tween::Scale(crowd->Any(), 1, 0.05f)).Join(Tween::LocalMove(crowd->Any(), {1, 2}, 0.07f));
        tween.AppendCallback({*this, &Actor::ChangeSomething})
            .OnKill({*this, &Actor::ChangeSomething})
            .OnUpdate({*this, &Actor::ChangeSomething});
        if (crowd->Pick(4) == 0)
            tween.Loop(2, LoopKind::Yoyo);
        return tween;
    }

    // Makes a random change to this actor or another object. It may throw, for example because the object is already destroyed.
    void ChangeSomething() {
        if (crowd->depth > 6 || crowd->Pick(3) != 0)
            return;
        ++crowd->depth;
        try {
            auto other = crowd->Any();
            switch (crowd->Pick(12)) {
            case 0: other->Destroy(); break;
            case 1: Object().Destroy(); break;
            case 2:
            case 3: other->SetActive(crowd->Pick(2)); break;
            case 4: other->SetParent(crowd->Any(), crowd->Pick(2) ? Keep::WorldPose : Keep::LocalPose); break;
            case 5: Tween::KillAll(*other); break;
            case 6: other->Get<Actor>()->StopRoutines(); break;
            case 7:
            case 8: StartRoutine(RunRandomSteps(0)); break;
            case 9: other->Get<Actor>()->Remove(); break;
            case 10: MakeTween(); break;
            default: crowd->objects[crowd->Pick(40)] = SceneObject::Create("new", crowd->Pick(2) ? other : nullptr);
            }
        } catch (const std::exception&) {
        }
        --crowd->depth;  // crowd is a global variable, so it is still valid if this actor was destroyed
    }
};
}  // namespace

TEST(Engine, StaysValidWhenCallbacksChangeRandomObjects) {
    SetPrintedLogLevel(LogLevel(9));
    for (unsigned seed = 0; seed < 60; ++seed) {
        Crowd all;
        all.random.seed(seed);
        crowd = &all;
        all.objects.resize(40);
        World world;
        for (int frame = 0; frame < 60; ++frame) {
            for (auto& object : all.objects)
                if (!object) {
                    object = SceneObject::Create("actor");
                    object->Add<Actor>();
                }
            world.Step(0.02f);
        }
        all.depth = 100;  // from now on the actors do nothing to each other
        for (int frame = 0; frame < 60; ++frame)
            world.Step(0.1f);
        EXPECT_EQ(Routines::Count(), 0u) << "seed " << seed << '\n' << Routines::Describe();
        EXPECT_EQ(Tween::Count(), 0) << "seed " << seed;
    }
    SetPrintedLogLevel(LogLevel::Info);
}
