#include "View/Home/HomeStep.h"

#include "GameMechanics/KindTable.h"

static constinit KindTable<HomeStep, HomeStepRoutine> steps;

bool EnterHomeStep(HomeStep step, HomeStepRoutine routine) { return steps.Add(step, routine); }

HomeStepRoutine FindHomeStep(HomeStep step) {
    auto* routine = steps.Find(step);
    return routine ? *routine : nullptr;
}
