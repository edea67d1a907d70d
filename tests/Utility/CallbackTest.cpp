#include "Utility/Event.h"
#include "Utility/List.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>

namespace {
struct Listener : Trackable {
    int heard = 0;
    void Receive(int number) { heard += number; }
    void Knock() { ++heard; }
};
}  // namespace

TEST(Ref, IsEmptyOnceItsTargetHasGone) {
    std::optional<Listener> first(std::in_place);
    Ref<Listener> ref = *first;
    EXPECT_TRUE(ref);
    first.reset();
    first.emplace();  // the same address and the same slot, but a new object
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Knock(), EmptyRefError);
}

TEST(Callback, DoesNothingWithoutItsOwner) {
    std::optional<Listener> owner(std::in_place);
    int calls = 0;
    Callback<int> callback(*owner, [&calls](int number) { calls += number; });
    callback(2);
    owner.reset();
    callback(2);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(callback);
}

TEST(Event, HandlesSubscribersThatThrowOrUnsubscribe) {
    Event<int> event;
    Listener fails, leaves, stays;
    std::optional<Listener> goes(std::in_place);
    event.Subscribe(fails, [](int) { throw std::runtime_error("on purpose"); });
    event.Subscribe(leaves, [&](int) {
        ++leaves.heard;
        event.Unsubscribe(leaves);
        goes.reset();
        event.Subscribe(stays, &Listener::Knock);
    });
    event.Subscribe(*goes, [](int) { ADD_FAILURE() << "its owner has gone"; });
    event.Subscribe(stays, &Listener::Receive);
    event.Raise(10);
    EXPECT_EQ(stays.heard, 10);
    event.Raise(10);
    EXPECT_EQ(stays.heard, 21);
    EXPECT_EQ(leaves.heard, 1);
}

TEST(Event, RemovesDestroyedSubscribersWithoutBeingRaised) {
    Event<> event;
    auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i) {
        Listener visitor;
        event.Subscribe(visitor, [held] {});
    }
    EXPECT_LT(held.use_count(), 20);
}

TEST(List, KeepsEntriesInsideObjectAndOnHeap) {
    List<std::string, 2> list;
    for (int i = 0; i < 5; ++i)
        list.push_back(std::string(30, 'a' + i));
    List<std::string, 2> few{list[0]};
    std::swap(list, few);
    EXPECT_EQ(list.size(), 1u);
    EXPECT_EQ(few.size(), 5u);
    few.insert(few.begin() + 1, "new");
    EXPECT_TRUE(few.Remove(std::string(30, 'c')));
    EXPECT_FALSE(few.Remove("missing"));
    EXPECT_EQ(few[1] + few[2].substr(0, 1) + few[3].substr(0, 1), "newbd");
    EXPECT_THROW(list.at(1), std::out_of_range);
}
