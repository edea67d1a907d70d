#include "Engine/Input/Input.h"
#include "Engine/Scene/World.h"
#include "Engine/Text/InputField.h"

#include "Screen.h"

#include <SDL.h>
#include <gtest/gtest.h>

TEST(InputField, AcceptsTextAndEditingKeys) {
    World world;
    auto object = SceneObject::FromTemplate("UI/Common/InputField", world.SceneRoot());
    auto field = object->Get<InputField>();
    field->characterLimit = 8;
    InputField::Type("nobody listens");
    world.Step(0.02f);
    Input::Tap(object->WorldRect().Centre());
    world.Step(0.02f);
    ASSERT_TRUE(field->IsFocused());
    struct Step {
        const char* typed;
        std::initializer_list<Key> keys;
        const char* text;
    };
    for (auto& [typed, keys, text] : {Step{"Zoë\n", {}, "Zoë"},
                                      {"", {Key::Backspace}, "Zo"},
                                      {"é", {Key::Left, Key::Left}, "Zoé"},
                                      {"-", {}, "Z-oé"},
                                      {"", {Key::End, Key::Left, Key::Delete}, "Z-o"},
                                      {"123456789", {}, "Z-o12345"},
                                      {"", {Key::SelectAll}, "Z-o12345"},
                                      {"ミ", {}, "ミ"},
                                      {"シン", {}, "ミシン"},
                                      {"", {Key::Home, Key::Right, Key::Backspace}, "シン"},
                                      {"ที่นี่", {Key::Left, Key::Left, Key::Delete}, "นี่シン"},
                                      {"", {Key::SelectAll, Key::Delete}, ""},
                                      {"a👍🏽❤️", {Key::Backspace, Key::Backspace}, "a"},
                                      {"👩‍👧", {Key::Left, Key::Backspace}, "👩‍👧"},
                                      {"", {Key::End, Key::Backspace}, "👩"},
                                      {"\u200D", {Key::Right, Key::Delete}, "👩\u200D"}}) {  // as if the length limit had cut off 👧
        InputField::Type(typed);
        for (auto key : keys)
            InputField::Press(key);
        EXPECT_EQ(field->Text(), text);
    }
    Input::Tap({1, 1});
    world.Step(0.02f);
    EXPECT_FALSE(field->IsFocused());
    Input::Tap(object->WorldRect().Centre());
    object->Destroy();
    world.Step(0.02f);
    InputField::Type("gone");
}

TEST(InputField, HighlightsCopiesAndCutsSelection) {
    TestWindow();  // there is no clipboard without a window
    World world;
    auto object = SceneObject::FromTemplate("UI/Common/InputField", world.SceneRoot());
    auto field = object->Get<InputField>();
    auto copied = [] {
        auto* text = SDL_GetClipboardText();
        std::string copy = text;
        SDL_free(text);
        return copy;
    };
    field->SetText("Zoë");
    field->Focus();
    InputField::Press(Key::Cut);
    EXPECT_EQ(field->Text(), "Zoë");  // nothing is selected
    EXPECT_FALSE(field->selection->IsActive());
    InputField::Press(Key::SelectAll);
    world.Step(0.02f);
    ASSERT_TRUE(field->selection->IsActive());
    auto shown = field->selection->WorldRect();
    for (auto& letter : field->label->Layout().Letters())
        EXPECT_TRUE(shown.Contains(field->label->Object().ToWorld(letter.base).Flat())) << letter.character;
    EXPECT_LT(shown.Size().x, object->Size().x / 2);
    InputField::Press(Key::Copy);
    EXPECT_EQ(copied(), "Zoë");
    EXPECT_TRUE(field->selection->IsActive());
    InputField::Press(Key::Left);
    EXPECT_FALSE(field->selection->IsActive());
    InputField::Type("Mia ");
    for (auto key : {Key::SelectAll, Key::Cut})
        InputField::Press(key);
    EXPECT_EQ(copied(), "Mia Zoë");
    EXPECT_EQ(field->Text(), "");
    EXPECT_FALSE(field->selection->IsActive());
    object->Destroy();
}

TEST(InputField, WrapsLongTextAndPlacesCaretInTappedLine) {
    World world;
    auto object = SceneObject::FromTemplate("UI/Common/InputField", world.SceneRoot());
    object->SetSize({740, 200});
    auto field = object->Get<InputField>();
    field->label->wraps = field->label->breaksWords = true;
    field->SetText(std::string(30, 'm'));
    world.Step(0.02f);
    auto& lines = field->label->Layout().Lines();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(field->label->CountLines(std::string(30, 'm')), 2);
    auto caret = [&] { return field->label->Object().ToLocal(field->caret->Position()); };
    auto at = [&](float x, int line) {
        auto place = field->label->Object().ToWorld({x, lines[line].baseline + 10});
        return Vector2{place.x, place.y};
    };
    Input::Tap(at(lines[0].left + 100, 0));
    EXPECT_NEAR(caret().x, lines[0].left + 100, 30);
    EXPECT_GT(caret().y, lines[0].baseline);
    Input::Tap(at(lines[1].left + 300, 1));
    EXPECT_NEAR(caret().x, lines[1].left + 300, 30);
    EXPECT_LT(caret().y, lines[0].baseline);
    InputField::Press(Key::End);
    EXPECT_LT(caret().y, lines[1].baseline + 40);
    object->Destroy();
}

TEST(InputField, CaretIsWhereNextLetterAppears) {
    World world;
    auto object = SceneObject::FromTemplate("UI/Common/InputField", world.SceneRoot());
    auto field = object->Get<InputField>();
    auto caretOf = [&](const char* text) {
        field->SetText(text);
        return field->caret->Position().x;
    };
    EXPECT_GT(caretOf("a "), caretOf("a"));
    EXPECT_NEAR(caretOf("אבג"), caretOf(""), 5);  // Hebrew begins on the right
    field->SetText("אב");
    world.Step(0.02f);
    auto left = field->label->Object().ToWorld({field->label->Layout().Bounds().min.x, 0});
    Input::Tap({left.x, left.y});
    InputField::Type("ג");
    EXPECT_EQ(field->Text(), "אבג");
    object->Destroy();
}
