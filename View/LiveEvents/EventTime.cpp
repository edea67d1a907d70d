#include "View/LiveEvents/EventTime.h"

#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

std::string GetEventTimeLabel(int64_t endTimestamp) {
    bool isOver = endTimestamp < GameTime::UtcNowTimestamp();
    return isOver ? Words::Translate("solitaire_cup_finished") : TimeUtil::GetRemainingTimeFormattedString(endTimestamp);
}
