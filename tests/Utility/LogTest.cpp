#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <gtest/gtest.h>

TEST(Log, ComposesTextsAndNumbers) {
    enum class Suit { Hearts = 3 };
    EXPECT_EQ(Compose("card ", 7, ' ', std::string("at"), ' ', 0.5f, " open ", true, " suit ", Suit::Hearts),
              "card 7 at 0.5 open true suit 3");
}

TEST(Log, ShortensLongTexts) {
    static size_t longest = 0;
    SetPrintedLogLevel(LogLevel::Error);
    SetLogListener([](LogLevel, std::string_view text) { longest = std::max(longest, text.size()); });
    LogWarning(std::string(1 << 20, 'x'));
    SetLogListener(nullptr);
    SetPrintedLogLevel(LogLevel::Info);
    EXPECT_GT(longest, 1000u);
    EXPECT_LE(longest, 4000u);
    EXPECT_EQ(Excerpt("kept", 4), "kept");
    EXPECT_EQ(Excerpt("\u00e4\u00e4\u00e4", 3), "\u00e4... (4 bytes more)");
}
