#include "View/Home/HomeStep.h"

#include <array>

HomeSteps& HomeStepsOf(HomeStretch stretch) {
    static auto& steps = *new std::array{HomeSteps("home's arrival"), HomeSteps("home's album"), HomeSteps("home's earnings"),
                                         HomeSteps("home's tutorials"), HomeSteps("home's offers")};
    return steps[static_cast<size_t>(stretch)];
}
