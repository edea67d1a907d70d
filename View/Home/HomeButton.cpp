#include "View/Home/HomeButton.h"

#include <algorithm>

static std::vector<HomeButton>& Buttons() {
    static std::vector<HomeButton> buttons;
    return buttons;
}

bool HomeButton::Enter(HomeButton button) {
    Buttons().push_back(button);
    return true;
}

std::vector<std::string> HomeButton::TemplatesOf(HomeColumn column) {
    auto buttons = Buttons();
    std::sort(buttons.begin(), buttons.end(), [](auto& a, auto& b) { return a.place < b.place; });
    std::vector<std::string> templates;
    for (auto& button : buttons)
        if (button.column == column)
            templates.push_back(std::string("UI/HomeScreen/Buttons/") + button.name);
    return templates;
}
