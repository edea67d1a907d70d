#include "Utility/ByPlace.h"

#include <gtest/gtest.h>
#include <stdexcept>

TEST(ByPlace, KeepsTheOrderAndRefusesTwoAtOnePlaceWithBothNames) {
    ByPlace<int> events("events");
    for (int place : {3, 1, 2})
        events.Enter(place, "one", place * 10);
    EXPECT_EQ(events.Values(), (std::vector{10, 20, 30}));
    events.Enter(2.5, "PiggyBank", 25);
    try {
        events.Enter(2.5, "Market", 0);
        FAIL();
    } catch (const std::logic_error& error) {
        EXPECT_STREQ(error.what(), "events: Market can't have place 2.5, which PiggyBank has; 3.5 may be free");
    }
}
