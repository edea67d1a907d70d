#pragma once

#include "Utility/Json.h"

// The text of a file that people read and change: what fits into a line stands in one.
std::string ToPage(const Json& json);
