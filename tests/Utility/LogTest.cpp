#include "Utility/Log.h"

#include <gtest/gtest.h>

TEST(Log, ComposesTextsAndNumbers) {
    enum class Suit { Hearts = 3 };
    EXPECT_EQ(Compose("card ", 7, ' ', std::string("at"), ' ', 0.5f, " open ", true, " suit ", Suit::Hearts),
              "card 7 at 0.5 open true suit 3");
}
