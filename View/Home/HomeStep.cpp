#include "View/Home/HomeStep.h"

#include "GameMechanics/KindTable.h"

static constinit KindTable<HomeStep, HomeStepRoutine> steps;

bool EnterHomeStep(HomeStep step, HomeStepRoutine routine) { return steps.Add(step, routine); }

HomeStepRoutine ExchangeHomeStep(HomeStep step, HomeStepRoutine standIn) {
    return steps.Find(step) ? steps.Exchange(step, standIn) : nullptr;
}

HomeStepRoutine FindHomeStep(HomeStep step) {
    auto* routine = steps.Find(step);
    return routine ? *routine : nullptr;
}
