#pragma once

#include "Utility/FunctionRef.h"

#include <string_view>

// Calls `run` and returns true. If `run` throws, reports the exception under the name `step` and returns false, so that the caller can
// continue. Use Guard only where the game must go on after an error. All other code lets exceptions pass.
bool Guard(std::string_view step, FunctionRef<void()> run);

// Logs that a step has failed, and calls the failure listener, which reports the failure to analytics.
void ReportFailure(std::string_view step, std::string_view message);

using FailureListener = void (*)(std::string_view step, std::string_view message);
void SetFailureListener(FailureListener listener);

// Returns the message of the exception that is being handled. Call it only inside a catch block.
std::string_view CurrentFailure();
