#pragma once

#include "Utility/FunctionRef.h"

#include <string>

// The result of a function that may crash or never end.
struct Outcome {
    std::string text;       // the function's result, or what happened instead
    bool isBroken = false;  // it crashed, froze or threw
};

// Calls the function in a process of its own, which is ended if it takes too long.
Outcome RunInProcess(FunctionRef<std::string()> work);
