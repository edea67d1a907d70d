#pragma once

#include <cstdint>
#include <string>

// Returns the time that is left for an event or an offer, for example "1d 4h", or the text that it is over.
std::string GetEventTimeLabel(int64_t endTimestamp);
