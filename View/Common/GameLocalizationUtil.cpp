#include "View/Common/GameLocalizationUtil.h"

#include "Utility/Log.h"
#include "Utility/Words.h"

const std::string& GameLocalizationUtil::GetBadgeName(int32_t badgeId) {
    auto term = Compose("UserProfile/badge_", badgeId);
    return Words::Translate(Words::Has(term) ? term : "UserProfile/patch");
}
