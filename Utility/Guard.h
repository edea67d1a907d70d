#pragma once

#include "Utility/FunctionRef.h"

#include <string_view>

// Runs a step whose failure must not stop its caller. A failure is reported under the step's name; the answer is
// whether the step went well. These are the few places where exceptions are caught.
bool Guard(std::string_view step, FunctionRef<void()> run);

// Tells the log, and whoever listens (analytics), that a step failed.
void ReportFailure(std::string_view step, std::string_view message);

using FailureListener = void (*)(std::string_view step, std::string_view message);
void SetFailureListener(FailureListener listener);

// The text of the exception being handled right now.
std::string_view CurrentFailure();
