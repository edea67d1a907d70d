#include "View/Common/LabelUtil.h"

#include "Utility/Log.h"

std::string LabelUtil::ToPercentage(float progress) { return Compose(static_cast<int>(progress * 100), "%"); }
