#include "View/Common/GameLocalizationUtil.h"

#include "Utility/Log.h"
#include "Utility/Words.h"

const std::string& GameLocalizationUtil::GetBadgeName(int32_t badgeId) { return Words::Translate(Compose("UserProfile/badge_", badgeId)); }
