#pragma once

#include "Engine/Text/Label.h"

// A short message at the foot of the screen that goes by itself. A new one takes the place of the last.
class Toast : public Component {
public:
    Ref<Label> text;

    static void Show(std::string_view message, float seconds = 2);       // in the player's language
    static void ShowTerm(std::string_view term, float seconds = 2);

private:
    Routine Live(float seconds);
};
