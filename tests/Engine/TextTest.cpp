#include "Engine/Text/Font.h"
#include "Engine/Text/Markup.h"
#include "Engine/Text/TextLayout.h"

#include <gtest/gtest.h>

namespace {
// Returns a box in which ten letters "n" fit side by side.
TextBox Box(float letters = 10, float rows = 3) {
    float letter = TextLayout::Measure("n", {}).x;
    return {.area = {{0, 0}, {letter * letters + 1, rows * 50}}};
}

TextLayout LayOut(std::string_view text, const TextBox& box, const TextStyle& style = {}) {
    TextLayout layout;
    layout.Set(text, style, box);
    return layout;
}
}  // namespace

TEST(Text, BreaksLinesOnlyWhereAllowed) {
    struct Case {
        const char* text;
        size_t lines;
    };
    for (auto [text, lines] : {Case{"nnnn nnnn nnnn", 2},
                               {"nnnn nnnn\u00A0nnnn", 2},
                               {"nnnn\u00A0nnnn\u00A0nnnn", 1},
                               {"nnnn\nnn", 2},
                               {"nnnnnnnnnnnnnnn", 1},
                               {"ランタンの明かりで縫う", 3},
                               {"大好。天的关卡很难", 2},
                               {"สวัสดีเล่นเกมกัน", 2},
                               {"", 1},
                               {"nnn nnnn   ", 1}})
        EXPECT_EQ(LayOut(text, Box()).Lines().size(), lines) << text;
}

TEST(Text, AvoidsSingleWordOnLastLine) {
    auto box = Box(7);
    auto layout = LayOut("nnn nnn n", box);
    ASSERT_EQ(layout.Lines().size(), 2u);
    EXPECT_EQ(layout.Letters()[2].line, 0);
    EXPECT_EQ(layout.Letters()[3].line, 1);
    EXPECT_EQ(LayOut("nnn\nnnn nnn\nn", box).Lines().size(), 3u);
}

TEST(Text, NoLineBeginsWithAJapaneseComma) {
    auto box = Box(100);
    auto style = TextStyle{};
    box.area.max.x = TextLayout::Measure("ランタン", style).x + 1;  // the comma would begin the second line
    auto layout = LayOut("ランタン、明かり", box, style);
    ASSERT_EQ(layout.Lines().size(), 3u);
    EXPECT_EQ(layout.Letters()[3].line, 1);
    EXPECT_EQ(layout.Letters()[4].line, 1);
}

TEST(Text, JapaneseLinesBreakBetweenPhrases) {
    struct Case {
        const char *text, *room;
        size_t first;  // index of the first letter in the second line
    };
    for (auto [text, room, first] : {Case{"プレゼントをもらって帰れるよ", "プレゼントをもらって帰", 10},
                                     {"また\u200Bもらえるよ", "またもらえる", 2},  // the text marks a break between kana
                                     {"もう受け\u2060取ったよ", "もう受け取った", 2}}) {
        auto box = Box(100);
        auto style = TextStyle{};
        box.area.max.x = TextLayout::Measure(room, style).x + 1;
        auto layout = LayOut(text, box, style);
        ASSERT_EQ(layout.Lines().size(), 2u) << text;
        EXPECT_EQ(layout.Letters()[first - 1].line, 0) << text;
        EXPECT_EQ(layout.Letters()[first].line, 1) << text;
    }
}

TEST(Text, MarkupChangesColourAndSizeOnlyWhenEnabled) {
    auto box = Box(100);
    box.hasMarkup = true;
    auto layout = LayOut("a<color=#FF0000>b</color><size=200%>c</size><b>", box);
    ASSERT_EQ(layout.Letters().size(), 6u);  // an unknown tag is text
    EXPECT_EQ(layout.Letters()[1].colour, Colour::Of("#FF0000"));
    EXPECT_TRUE(layout.Letters()[1].hasOwnColour);
    EXPECT_FALSE(layout.Letters()[2].hasOwnColour);
    EXPECT_GT(layout.Letters()[2].face.corners[2].y, layout.Letters()[1].face.corners[2].y);

    box.hasMarkup = false;
    EXPECT_EQ(LayOut("<size=900>", box).Letters().size(), 10u);
}

TEST(Text, ShrinksToItsBoxButNotBelowItsSmallestSize) {
    auto box = Box(10, 1);
    EXPECT_EQ(LayOut("nnnnnnnnnnnnnnnnnnnn", box).FontSize(), 40);
    box.smallestSize = 10;
    auto layout = LayOut("nnnnnnnnnnnnnnnnnnnn", box);
    EXPECT_NEAR(layout.FontSize(), 20, 1);
    EXPECT_LE(layout.Bounds().max.x, box.area.max.x + 1);
    EXPECT_NEAR(LayOut(std::string(200, 'n'), box).FontSize(), 10, 0.5f);
}

TEST(Text, AcceptsInvalidUtf8AndMarkup) {
    for (auto* text : {"\xFF\xFE", "a\xC3", "\xE3\x83", "\xF0\x9F\x98\x80", "\xC3(", "<color=#12", "<size=-3>", "<size=1e99>x</size>"}) {
        auto box = Box();
        box.hasMarkup = true;
        EXPECT_NO_THROW(LayOut(text, box)) << text;
    }
}

TEST(Text, HebrewAndArabicReadFromTheRightWithNumbersAsTheyAre) {
    struct Case {
        const char* text;
        std::vector<int> seen;
    };  // which character is at which place, from the left
    for (auto& [text, seen] : {Case{"אב", {1, 0}},
                               {"a אב", {0, 3, 2}},
                               {"אב 12", {3, 4, 1, 0}},
                               {"אa", {1, 0}},
                               {"אב 1 ג", {5, 3, 1, 0}},
                               {"אב (ג)", {5, 4, 3, 1, 0}},
          // A direction mark in a player's name must not turn the text behind the name.
                               {"\u202Eab 12", {1, 2, 4, 5}},
                               {"\u2067ab 12", {1, 2, 4, 5}},
                               {"א\nab", {0, 2, 3}}}) {
        auto layout = LayOut(text, Box(100));
        std::vector<int> characters;
        for (auto& letter : layout.Letters())
            characters.push_back(letter.character);
        EXPECT_EQ(characters, seen) << text;
    }
}

TEST(Text, LettersAndMarksOfAllCommonScriptsAreShapedTogether) {
    struct Case {
        const char* text;
        size_t pictures;
    };
    for (auto [text, pictures] : {Case{"한글", 2},
                                  {"\u1112\u1161\u11AB", 1},  // one syllable in three parts
                                  {"简体龍鳳，", 5},
                                  {"e\u0302\u0301", 1},  // Vietnamese
                                  {"ที่", 3},
                                  {"क्षि", 2},
                                  {"শ্রী", 2},
                                  {"ශ්‍රී", 2},
                                  {"ខ្មែរ", 4},
                                  {"ہے", 2},
                                  {"አማ", 2},
                                  {"❤️", 1},
                                  {"👍🏽", 1},
                                  {"👩‍👧", 2}}) {
        auto& font = Font::Get("Quicksand-Bold");
        for (auto& character : ReadText(text, false, 1))
            EXPECT_TRUE(font.FindFontFor(character.code).Has(character.code)) << text << ' ' << std::hex << character.code;
        EXPECT_EQ(LayOut(text, Box()).Letters().size(), pictures) << text;
    }
}

TEST(Text, BrokenWordKeepsMarksWithTheirLetters) {
    auto box = Box(3);
    box.breaksWords = true;
    auto layout = LayOut("ที่ที่ที่ที่", box);
    ASSERT_GT(layout.Lines().size(), 1u);
    for (auto& letter : layout.Letters())
        for (auto& other : layout.Letters())
            if (letter.character == other.character) {
                EXPECT_EQ(letter.line, other.line);
            }
}

TEST(Text, KeepsMovedLettersUntilItChanges) {
    auto layout = LayOut("12", Box());
    auto place = layout.Letters()[0].base;
    layout.Letters()[0].Move({0, 5});
    layout.Set("12", {}, Box());
    EXPECT_EQ(layout.Letters()[0].base, place + Vector2(0, 5));
    layout.Set("13", {}, Box());
    EXPECT_EQ(layout.Letters()[0].base.y, place.y);
}
