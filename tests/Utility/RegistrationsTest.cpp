#include "Utility/Registrations.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace {
enum class Fruit { Apple, Pear, Plum };

std::string FaultOf(auto action) {
    try {
        action();
    } catch (const std::logic_error& error) {
        return error.what();
    }
    return "";
}
}  // namespace

TEST(Registrations, KeepsEnumOrderAndReportsMissingOrDoubleNames) {
    Registrations<int> fruits(EnumeratorNames<Fruit>());
    fruits.Add(AfterAll<Fruit>, 9);
    fruits.Add(Fruit::Plum, 3);
    fruits.Add(Fruit::Apple, 1);
    EXPECT_TRUE(FaultOf([&] { fruits.Values(); }).ends_with("Fruit::Pear"));
    fruits.Add(Fruit::Pear, 2);
    EXPECT_TRUE(FaultOf([&] { fruits.Add(Fruit::Plum, 4); }).ends_with("Fruit::Plum is registered twice"));
    fruits.Add(BeforeAll<Fruit>, -2);
    fruits.Add(BeforeAll<Fruit>, -1);
    EXPECT_EQ(fruits.Values(), (std::vector{-2, -1, 1, 2, 3, 9}));
    EXPECT_EQ((fruits.begin() + 2)->name, "Apple");
}
