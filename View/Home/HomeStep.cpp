#include "View/Home/HomeStep.h"

#include "GameMechanics/KindTable.h"

#include <utility>

static constinit KindTable<HomeStep, HomeStepRoutine> steps;

bool EnterHomeStep(HomeStep step, HomeStepRoutine routine) { return steps.Add(step, routine); }

HomeStepRoutine ExchangeHomeStep(HomeStep step, HomeStepRoutine standIn) {
    auto* routine = steps.Find(step);
    return routine ? std::exchange(const_cast<HomeStepRoutine&>(*routine), standIn) : nullptr;
}

HomeStepRoutine FindHomeStep(HomeStep step) {
    auto* routine = steps.Find(step);
    return routine ? *routine : nullptr;
}
