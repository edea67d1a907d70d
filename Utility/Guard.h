#pragma once

#include "Utility/FunctionRef.h"

#include <string_view>

// Calls `run` so that its failure doesn't stop the caller. If it throws, reports the exception under the name `step` and returns false.
// Only a few such places catch exceptions.
bool Guard(std::string_view step, FunctionRef<void()> run);

// Logs that a step failed, and passes it to the failure listener (analytics).
void ReportFailure(std::string_view step, std::string_view message);

using FailureListener = void (*)(std::string_view step, std::string_view message);
void SetFailureListener(FailureListener listener);

// Returns the message of the exception that is being handled. Call it only inside a catch block.
std::string_view CurrentFailure();
