#include "Services/Analytics/PerformanceTracker.h"

#include "Engine/Frame/Device.h"
#include "Engine/Frame/Time.h"
#include "Engine/Scene/World.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"
#include "Utility/MathUtil.h"
#include "Utility/Time/DeviceClock.h"

#include <cmath>
#include <charconv>
#include <optional>

namespace {
struct SampleData {
    uint64_t StartFrameCount;
    double RealTimeSinceStartUp;
    std::string Scene;
    float BatteryLevel;
};
std::optional<SampleData> currentSample;
AnalyticsParams sampleParams;

SampleData TakeSample() { return {Time::Frame(), DeviceClock::SecondsSinceStart(), World::Get().SceneName(), Device::BatteryLevel()}; }

// Returns the shortest text for the number, without the digits that a conversion to double would add.
std::string TextOf(float number) {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

// Logs the average frame rate and the use of the battery since the sample was started. ToRound rounds to two decimal places.
void SendSample() {
    float duration = MathUtil::ToRound(static_cast<float>(DeviceClock::SecondsSinceStart() - currentSample->RealTimeSinceStartUp));
    float frames = static_cast<float>(Time::Frame() - currentSample->StartFrameCount);
    float averageFps = duration > 0 ? MathUtil::ToRound(frames / duration) : 0;
    float battery = MathUtil::ToRound(Device::BatteryLevel());
    float batteryDifference = MathUtil::ToRound(battery - MathUtil::ToRound(currentSample->BatteryLevel));

    auto params = sampleParams;
    params.push_back({"avgFps", TextOf(averageFps)});
    params.push_back({"trackingScene", currentSample->Scene});
    params.push_back({"batteryDiff", TextOf(batteryDifference)});
    params.push_back({"batteryLevel", TextOf(battery)});
    params.push_back({"batteryState", Device::BatteryStatus()});
    params.push_back({"duration", std::nearbyint(duration * 100.0) / 100});  // sent as a number, without the digits that a float adds
    AnalyticsTracker::LogEvent("PerformanceEvent", std::move(params));
}
}  // namespace

void PerformanceTracker::StartSample() {
    currentSample = TakeSample();
    sampleParams.clear();
}

void PerformanceTracker::AddCustomParam(int currentLevel) { sampleParams.push_back({"currentLevel", Compose(currentLevel)}); }

void PerformanceTracker::EndSample() {
    if (!currentSample) {
        AnalyticsTracker::LogError("Track Sample is null!");
        return;
    }
    SendSample();
    currentSample.reset();
    sampleParams.clear();
}

void PerformanceTracker::OnGoToBackground() {
    if (currentSample)
        SendSample();
}

// Starts a new sample for the same screen, so that the time in the background doesn't count.
void PerformanceTracker::OnGoToForeground() {
    if (!currentSample)
        return;
    auto scene = currentSample->Scene;
    currentSample = TakeSample();
    currentSample->Scene = scene;
}
