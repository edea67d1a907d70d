#pragma once

#include <cstdint>
#include <string>

// How long an event or an offer lasts yet, as its popup says it: "1d 4h", and in the end that it is over.
std::string GetEventTimeLabel(int64_t endTimestamp);
// On an offer that counts down, its last day to the second: "23:41:07".
std::string GetOfferTimeLabel(int64_t endTimestamp);
