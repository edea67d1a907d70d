#pragma once

#include "Engine/Text/Label.h"

enum class ToastPlace : uint8_t { Bottom, Middle, Top };

// A short message that goes by itself. A new one takes the place of the last.
class Toast : public Component {
public:
    Ref<Label> text;

    static void Show(std::string_view message, float seconds = 2, ToastPlace place = ToastPlace::Bottom);  // in the player's language
    static void ShowTerm(std::string_view term, float seconds = 2, ToastPlace place = ToastPlace::Bottom);
    static void ShowNoAnswer(ToastPlace place = ToastPlace::Bottom);  // of the server

private:
    void MoveTo(ToastPlace place);
    Routine Live(float seconds);
};
