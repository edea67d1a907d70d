#include "View/Home/HomeButton.h"

#include "Utility/ByPlace.h"

static ByPlace<std::string>& ButtonsOf(HomeColumn column) {
    static auto& left = *new ByPlace<std::string>("home's left column");
    static auto& right = *new ByPlace<std::string>("home's right column");
    return column == HomeColumn::Left ? left : right;
}

bool HomeButton::Enter(const char* name, HomeColumn column, double place) {
    return ButtonsOf(column).Enter(place, name, std::string("UI/HomeScreen/Buttons/") + name);
}

std::vector<std::string> HomeButton::TemplatesOf(HomeColumn column) { return ButtonsOf(column).Values(); }
