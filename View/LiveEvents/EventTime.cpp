#include "View/LiveEvents/EventTime.h"

#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

std::string GetEventTimeLabel(int64_t endTimestamp) {
    return endTimestamp < GameTime::UtcNowTimestamp() ? Words::Translate("solitaire_cup_finished")
                                                      : TimeUtil::GetRemainingTimeFormattedString(endTimestamp);
}
