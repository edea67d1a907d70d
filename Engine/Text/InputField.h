#pragma once

#include "Engine/Input/Key.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Text/Label.h"
#include "Utility/Event.h"

// A line that the player types, or several if its label wraps. A tap on it calls the keyboard; it goes when the player is
// done or taps elsewhere.
class InputField : public Component, public TouchHandler {
public:
    Ref<Label> label, placeholder;  // the placeholder shows while there is no text
    Ref<SceneObject> caret, selection;  // the selection lies behind the letters
    int characterLimit = 100;
    Event<> changed{"text changed"}, submitted{"text submitted"}, cancelled{"text cancelled"};

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    void Focus();
    void Leave();
    bool IsFocused() const { return Focused() == this; }

    // Told by the window, or by a script that plays.
    static Ref<InputField> Focused();
    static void Type(std::string_view text);
    static void Press(Key key);

private:
    void OnCreated() override;
    void OnDisabled() override { Leave(); }
    void OnClick(const Touch& touch) override;
    void OnUpdate() override;
    void Insert(std::string_view text);
    void Handle(Key key);
    void Erase(size_t from, size_t to);
    void Show();
    void ShowSelection();

    std::string _text;
    size_t _caret = 0;  // a place in the bytes, never inside a character
    bool _isAllSelected = false;
    float _sinceMove = 0;
    uint64_t _focusFrame = 0;
};
