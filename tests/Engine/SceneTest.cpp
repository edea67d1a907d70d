#include "Engine/Frame/Time.h"
#include "Engine/Scene/World.h"
#include "Engine/Tweens/Tween.h"

#include <gtest/gtest.h>

#include <thread>

namespace {
struct CallbackLog : Component {
    std::string text;
    std::string* endsIn = nullptr;

    void OnCreated() override { text += "created "; }
    void OnEnabled() override { text += "enabled "; }
    void OnStarted() override { text += "started "; }
    void OnUpdate() override { text += "updated "; }
    void OnDisabled() override { text += "disabled "; }
    void OnDestroyed() override {
        if (endsIn)
            *endsIn = text + "destroyed";
    }
};

void ExpectNear(Vector3 a, Vector3 b) { EXPECT_LT((a - b).Length(), 0.01f) << a.x << ' ' << a.y << ' ' << a.z; }
}  // namespace

TEST(Component, GetsLifecycleCallbacksInOrder) {
    World world;
    std::string life;
    auto object = SceneObject::Create("card");
    object->Add<CallbackLog>()->endsIn = &life;
    EXPECT_EQ(object->Get<CallbackLog>()->text, "created ");
    world.Step(0.1f);
    object->SetActive(false);
    world.Step(0.1f);
    object->SetActive(true);
    object->Destroy();
    EXPECT_FALSE(object);
    EXPECT_EQ(life, "created enabled started updated disabled enabled disabled destroyed");
}

TEST(SceneObject, MayDestroyItselfInItsOwnUpdate) {
    struct SelfDestroyer : Component {
        int* updates;
        void OnUpdate() override {
            Object().Destroy();
            ++*updates;  // the memory is only freed at the end of the frame
        }
    };
    World world;
    int updates = 0;
    SceneObject::Create("moth")->Add<SelfDestroyer>()->updates = &updates;
    world.Step(0.1f);
    world.Step(0.1f);
    EXPECT_EQ(updates, 1);
}

TEST(SceneObject, CannotBeReactivatedWhileBeingDestroyed) {
    struct Reactivator : Component {
        Ref<SceneObject> elsewhere;
        void OnDisabled() override {
            Object().SetActive(true);
            Object().SetParent(elsewhere);
            Object().Destroy();
            EXPECT_THROW(SceneObject::Create("child", Object()), EmptyRefError);
        }
    };
    World world;
    auto parent = SceneObject::Create("parent");
    auto child = SceneObject::Create("child", parent);
    child->Add<Reactivator>()->elsewhere = SceneObject::Create("elsewhere");
    world.Step(0.1f);
    parent->Destroy();
    EXPECT_FALSE(child);
    world.Step(0.1f);
}

TEST(SceneObject, KeepsWorldPoseWhenItsParentChanges) {
    World world;
    auto object = SceneObject::Create("card");
    object->SetPosition({300, 500});
    object->SetLocalDegrees({0, 0, 30});
    auto mirrored = SceneObject::Create("mirrored");
    mirrored->SetLocalScale({-2, 2, 1});
    mirrored->SetLocalDegrees({0, 0, 75});
    auto flat = SceneObject::Create("flat");
    flat->SetLocalScale({0, 1, 1});
    object->SetParent(mirrored);
    ExpectNear(object->Position(), {300, 500, 0});
    object->SetParent(flat);
    object->SetParent(mirrored);
    object->SetPosition({300, 500});  // the flat parent had lost the x coordinate
    object->SetParent({});
    ExpectNear(object->Position(), {300, 500, 0});
    ExpectNear(object->Rotation().Degrees(), {0, 0, 30});
    ExpectNear(object->LocalScale(), {1, 1, 1});  // its width isn't 0 any more
    ExpectNear(mirrored->ToLocal(mirrored->ToWorld({7, -8, 0})), {7, -8, 0});
}

TEST(SceneObject, FollowsItsAnchorsWhenParentIsResized) {
    World world;
    auto panel = SceneObject::Create("panel");
    panel->SetSize({400, 200});
    auto bar = SceneObject::Create("bar", panel);
    bar->SetAnchors({0, 1}, {1, 1});
    bar->SetSizeDelta({-20, 50});
    bar->SetAnchoredPosition({0, -25});
    panel->SetSize({600, 300});
    EXPECT_EQ(bar->Size(), (Vector2{580, 50}));
    auto rect = bar->WorldRect();
    auto above = panel->WorldRect();
    EXPECT_FLOAT_EQ(rect.max.y, above.max.y);
    EXPECT_FLOAT_EQ(rect.min.x, above.min.x + 10);
}

TEST(PostedCalls, ArriveInOrderFromManyThreads) {
    struct Receiver : Trackable {
        std::vector<int> got;
    } receiver;
    World world;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 10; ++thread)
        threads.emplace_back([&, thread] {
            for (int i = 0; i < 100; ++i)
                PostToMainThread({receiver, [&receiver, number = thread * 1000 + i] { receiver.got.push_back(number); }});
        });
    for (auto& thread : threads)
        thread.join();
    world.Step(0.1f);
    ASSERT_EQ(receiver.got.size(), 1000u);
    std::vector<int> next(10);
    for (int number : receiver.got)
        EXPECT_EQ(number % 1000, next[number / 1000]++);
}
