#pragma once

#include "Engine/Input/Key.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Text/Label.h"
#include "Utility/Event.h"

// A field for text input, with several lines if its label wraps. A tap gives the field the focus and shows the keyboard, until the player
// presses Enter or taps elsewhere.
class InputField : public Component, public TouchHandler {
public:
    Ref<Label> label, placeholder;  // the placeholder is visible while there is no text
    Ref<SceneObject> caret, selection;  // the selection is a rectangle behind the letters
    int characterLimit = 100;
    Event<> changed{"text changed"}, submitted{"text submitted"}, cancelled{"text cancelled"};

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    void Focus();
    void Leave();
    bool IsFocused() const { return Focused() == this; }

    // The window, or a script that plays the game, sends all typing to the field that has the focus.
    static Ref<InputField> Focused();
    static void Type(std::string_view text);
    static void Press(Key key);

private:
    void OnCreated() override;
    void OnDisabled() override { Leave(); }
    void OnClick(const Touch& touch) override;
    void OnUpdate() override;
    void Insert(std::string_view text);
    void HandleKey(Key key);
    void Erase(size_t from, size_t to);
    void UpdateView();
    void PlaceCaret();
    void ShowSelection();

    std::string _text;
    size_t _caret = 0;  // an index in bytes, never inside a UTF-8 character
    bool _isAllSelected = false;
    float _secondsSinceCaretMoved = 0;
    uint64_t _focusFrame = 0;
};
