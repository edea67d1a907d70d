#include "View/Home/HomeOrder.h"

#include <array>

HomeSteps& HomeStepsOf(HomePhase phase) {
    static auto& steps = *new std::array{
        HomeSteps(EnumeratorNames<HomeOrder::Arrival>()),  HomeSteps(EnumeratorNames<HomeOrder::Album>()),
        HomeSteps(EnumeratorNames<HomeOrder::Earnings>()), HomeSteps(EnumeratorNames<HomeOrder::Tutorials>()),
        HomeSteps(EnumeratorNames<HomeOrder::Offers>()),
    };
    return steps[static_cast<size_t>(phase)];
}
