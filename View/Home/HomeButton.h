#pragma once

#include <cstdint>
#include <string>
#include <vector>

enum class HomeColumn : uint8_t { Left, Right };

// The icons of events and offers beside the room. Each enters itself at the end of its .cpp, with its place from above; its
// template is called after it, "UI/HomeScreen/Buttons/Feedback". One that has nothing to offer switches itself off.
//
//     HOME_BUTTON(Feedback, Right, 9)
//
struct HomeButton {
    static std::vector<std::string> TemplatesOf(HomeColumn column);  // from above
    static bool Enter(const char* name, HomeColumn column, double place);
};

#define HOME_BUTTON(Name, column, place) static const bool isHomeButton##Name = HomeButton::Enter(#Name, HomeColumn::column, place);
