#pragma once

#include <cstdint>
#include <string>

// How long an event or an offer lasts yet, as its popup says it: "1d 4h", and in the end that it is over.
std::string GetEventTimeLabel(int64_t endTimestamp);
