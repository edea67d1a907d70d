#include "Services/Analytics/GameVersion.h"

int32_t GameVersion::GetBundleVersionCode() {
#if defined(__ANDROID__)
    return Android_BuildNumber;
#elif defined(__APPLE__)
    return iOS_BuildNumber;
#else
    return 0;
#endif
}
