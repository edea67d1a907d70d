#pragma once

#include "Utility/FunctionRef.h"

#include <string>

// What came of something that may crash or never end.
struct Outcome {
    std::string text;       // the answer, or what happened instead
    bool isBroken = false;  // it crashed, froze or threw
};

// In a process of its own.
Outcome Separately(FunctionRef<std::string()> work);
