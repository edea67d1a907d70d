#pragma once

#include "Model/Tutorial/TutorialStep.h"

// What the player has still to be shown, and what was finished for good.
struct TutorialDefinition {
    std::vector<TutorialStep> UncompletedTutorials, CompletedTutorials;
    RECORD(TutorialDefinition, UncompletedTutorials, CompletedTutorials)
};
