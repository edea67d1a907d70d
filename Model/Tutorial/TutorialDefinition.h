#pragma once

#include "Model/Tutorial/TutorialStep.h"

// The tutorial steps that the player still has to see, and the finished ones.
struct TutorialDefinition {
    std::vector<TutorialStep> UncompletedTutorials, CompletedTutorials;
    RECORD(TutorialDefinition, UncompletedTutorials, CompletedTutorials)
};
