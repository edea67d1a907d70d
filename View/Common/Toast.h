#pragma once

#include "Engine/Text/Label.h"

enum class ToastPlace : uint8_t { Bottom, Middle, Top };

// A short message that disappears by itself. A new one replaces the last one.
class Toast : public Component {
public:
    Ref<Label> text;

    static void Show(std::string_view message, float seconds = 2, ToastPlace place = ToastPlace::Bottom);  // message: already translated
    static void ShowTerm(std::string_view term, float seconds = 2, ToastPlace place = ToastPlace::Bottom);
    static void ShowNoAnswer(ToastPlace place = ToastPlace::Bottom);  // tells the player that the server doesn't answer

private:
    void MoveTo(ToastPlace place);
    Routine AppearAndDisappear(float seconds);
};
