#include "Server/Population.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/Millis.h"

#include <gtest/gtest.h>

#include <set>

// Uses the real people.json. The server adds something to many names, such as a number or a letter.
TEST(SimulatedPlayers, HaveNamesThatAPlayerCouldChoose) {
    constexpr int64_t Now = 1'790'000'000'000;
    auto& people = Population::Instance();
    std::set<std::string> names;
    auto standings = people.Standings(Now);
    for (auto& standing : standings) {
        auto name = people.Find(standing.id, Now)->userMsg.username;
        EXPECT_EQ(StringUtil::RemoveNonAlphanumericCharacters(name), name) << "people.json: a name has characters that players can't use";
        auto letters = StringUtil::CountLetters(name);
        EXPECT_TRUE(letters >= 3 && letters <= 16) << "people.json: \"" << name << "\" must have 3 to 16 letters";
        names.insert(name);
    }
    EXPECT_GT(names.size(), standings.size() / 2) << "people.json: too many players have the same name: add first names or nicknames";
}
