#include "Engine/Input/Input.h"
#include "Engine/Scene/World.h"
#include "Engine/Text/InputField.h"

#include <gtest/gtest.h>

TEST(InputField, IsTypedInto) {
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
                                      {"ミシン", {}, "ミシン"},
                                      {"", {Key::Home, Key::Right, Key::Backspace}, "シン"}}) {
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
