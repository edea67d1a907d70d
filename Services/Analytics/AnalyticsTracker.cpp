#include "Services/Analytics/AnalyticsTracker.h"

#include "Engine/Frame/Device.h"
#include "Engine/Scene/World.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Analytics/DeviceTypeChecker.h"
#include "Services/Analytics/GameVersion.h"
#include "Services/Analytics/MmpTracker.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <charconv>

AnalyticsSubject AnalyticsTracker::Subject;

namespace {
std::unique_ptr<IAnalyticsClient> client;
DateTime registrationDate;
int64_t currentUserId = 0;
bool hasSentDeviceProperties = false;

// A property of the player that is only sent when its value or the player has changed.
class UserProperty {
public:
    UserProperty(const char* name, double (*value)()) : _name(name), _value(value) {}
    void SendIfChanged() {
        double value = _value();
        if (_userId == currentUserId && _sentValue == value)
            return;
        _userId = currentUserId;
        _sentValue = value;
        std::string text;
        AppendJsonNumber(text, value);
        client->SetUserProperty(_name, text, /*onlyOnce=*/false);
    }

private:
    const char* _name;
    double (*_value)();
    int64_t _userId = 0;
    double _sentValue = 0;
};

UserProperty cohortDay("cohort_day", [] { return double(AnalyticsTracker::GetCohortDay()); });
UserProperty subjectProperties[] = {
    {"totalAdsWatched", [] { return double(AnalyticsTracker::Subject.totalAdsWatched); }},
    {"totalAmountSpent", [] { return AnalyticsTracker::Subject.totalAmountSpent; }},
    {"totalVideoAdPaid", [] { return AnalyticsTracker::Subject.totalVideoAdPaid; }},
    {"skipsSpent", [] { return double(AnalyticsTracker::Subject.skipsSpent); }},
    {"userLevel", [] { return double(AnalyticsTracker::Subject.userLevel); }},
    {"totalPlayedLevels", [] { return double(AnalyticsTracker::Subject.totalPlayedLevels); }},
    {"winRate", [] { return AnalyticsTracker::Subject.winRate; }},
};

// Tells analytics on which device the player plays.
void SendDeviceProperties() {
    bool isTablet = DeviceTypeChecker::GetDeviceType() == DeviceTypeEnum::Tablet;
    std::pair<const char*, std::string> properties[] = {
        {"buildNumber", Compose(GameVersion::GetBundleVersionCode())},
        {"settingsVersion", Compose(AnalyticsTracker::Subject.settingsVersion)},
        {"model", Device::Model()},
        {"gpu", Device::Gpu()},
        {"graphicsMemory", "0"},  // OpenGL ES can't query it
        {"systemMemory", Compose(Device::SystemMemory())},
        {"deviceTypeEnum", isTablet ? "Tablet" : "Phone"},
        {"nativeWidth", Compose(Device::ScreenWidth())},
        {"nativeHeight", Compose(Device::ScreenHeight())},
        {"cpuType", Device::CpuType()},
        {"cpuModel", Device::CpuModel()},
        {"currentLanguage", Words::Language()},
    };
    for (auto& [name, value] : properties)
        client->SetUserProperty(name, value, /*onlyOnce=*/false);
}

// Sends the properties of the player, so that analytics can group the events by them. Most are only sent if they have changed.
void AddMandatoryUserProperties() {
    if (!hasSentDeviceProperties) {
        hasSentDeviceProperties = true;
        SendDeviceProperties();
    }

    auto& subject = AnalyticsTracker::Subject;
    cohortDay.SendIfChanged();
    if (!subject.journeyGroup.empty())
        client->SetUserProperty("journeyGroup", subject.journeyGroup, /*onlyOnce=*/false);
    if (!subject.isLoaded)
        return;

    for (auto& property : subjectProperties)
        property.SendIfChanged();
    client->SetUserProperty("firstSession", subject.isFirstSession ? "true" : "false", /*onlyOnce=*/false);
}

// Replaces the escaped characters of an address, such as %20 for a space.
std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        int code = 0;
        bool isEscaped = text[i] == '%' && i + 2 < text.size() && std::from_chars(&text[i + 1], &text[i + 3], code, 16).ptr == &text[i + 3];
        if (isEscaped) {
            plain += static_cast<char>(code);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    size_t start = 0;
    while (start <= text.size()) {
        size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}
}  // namespace

namespace {
// Sends an error to analytics. Can be called from any thread, so the main thread sends it later. If this fails, only writes that to the
// log. Reporting this failure, too, would fail again, in every frame.
void ReportException(std::string_view message, std::string_view stackTrace) {
    struct Failure : Trackable {
        std::string message, stackTrace;

        void Send() const {
            try {
                AnalyticsTracker::LogEvent("Exception", {{"message", message}, {"stackTrace", stackTrace}});
            } catch (...) {
                LogError(Compose("a failure can't be reported: ", CurrentFailure()));
            }
        }
    };
    auto failure = std::make_unique<Failure>();
    failure->message = message;
    failure->stackTrace = stackTrace;

    // A callback with captures needs an owner, and is dropped when its owner is destroyed. `failure` is destroyed together with the
    // callback, and not earlier, so it can be the owner.
    auto& owner = *failure;
    MainThreadUtil::Invoke({owner, [failure = std::move(failure)] { failure->Send(); }});
}
}  // namespace

void AnalyticsTracker::SetClient(std::unique_ptr<IAnalyticsClient> newClient) { client = std::move(newClient); }

void AnalyticsTracker::Initialize(int64_t userId, DateTime registrationTime) {
    SetFailureListener([](std::string_view step, std::string_view message) { ReportException(message, step); });
    if (userId != 0)
        SetUserId(userId, registrationTime);
    else
        SetUserId(DummyUserId, TimeUtil::ConvertToLocal(DeviceClock::UtcNow()));
}

void AnalyticsTracker::SetUserId(int64_t userId, DateTime registrationTime) {
    registrationDate = TimeUtil::GetDateZeroTime(registrationTime);
    if (!client)
        client = CreateFileAnalyticsClient();
    client->SetUserId(Compose(userId));
    hasSentDeviceProperties = false;
    currentUserId = userId;
}

int AnalyticsTracker::GetCohortDay() { return (GameTime::GetTodayMidnightDateTime() - registrationDate).Days(); }

// Tells analytics with which version of the game a new player has begun.
void AnalyticsTracker::SetRegistrationProperties() {
    if (!client)
        return;

    client->SetUserProperty("regBuildNumber", GameVersion::GetBundleVersionCode(), /*onlyOnce=*/true);
    client->SetUserProperty("regVersion", GameVersion::Text, /*onlyOnce=*/true);
    for (auto storeProperty : {"installStore", "installModel", "sandboxType"})
        client->SetUserProperty(storeProperty, "Unknown", /*onlyOnce=*/true);  // a desktop has no store
    // The server can divide players into groups, whose levels have more or fewer cards. The group may change later.
    if (!Subject.journeyGroup.empty())
        client->SetUserProperty("journeyGroup", Subject.journeyGroup, /*onlyOnce=*/false);
}

void AnalyticsTracker::SetUserProperty(std::string_view propertyName, std::string_view value) {
    if (client)
        client->SetUserProperty(propertyName, value, /*onlyOnce=*/false);
}

void AnalyticsTracker::SetFirstPurchaseDate(DateTime date) {
    if (!client)
        return;
    const char* beforeMonth = date.Month() < 10 ? "-0" : "-";
    const char* beforeDay = date.Day() < 10 ? "-0" : "-";
    auto text = Compose(date.Year(), beforeMonth, date.Month(), beforeDay, date.Day());
    client->SetUserProperty("firstPurchaseDate", text, /*onlyOnce=*/true);
}

// Tells analytics which advertisement has led the player to the game. The referrer is a list of parameters, as in a web address.
void AnalyticsTracker::SetInstallReferrer(std::string_view referrer) {
    if (referrer.empty() || !client)
        return;

    client->SetUserProperty("installReferrer", referrer, /*onlyOnce=*/true);
    for (auto parameter : Split(referrer, '&')) {
        auto nameAndValue = Split(parameter, '=');
        if (nameAndValue.size() == 2 && nameAndValue[0].starts_with("utm_"))
            client->SetUserProperty(nameAndValue[0], Unescape(nameAndValue[1]), /*onlyOnce=*/true);
    }
    LogEvent("installRefererReceived", {{"referrer", referrer}});
}

void AnalyticsTracker::LogEvent(std::string_view eventName, AnalyticsParams eventParams) {
    if (!client)
        return;
    eventParams.push_back({"currentScene", World::Get().SceneName()});
    eventParams.push_back({"cohort_day", Compose(GetCohortDay())});
    AddMandatoryUserProperties();
    client->LogEvent(eventName, eventParams);
}

// Reports a purchase for real money to analytics, and to the services for marketing.
void AnalyticsTracker::LogRevenue(std::string_view productId, int amount, double priceInDollars, std::string_view currencyCode,
                                  std::string_view localizedPrice) {
    if (client)
        client->LogEvent("revenue", {{"productId", productId},
                                     {"quantity", amount},
                                     {"currency_code", currencyCode},
                                     {"localized_price", localizedPrice},
                                     {"price", Compose(currencyCode, ' ', localizedPrice)},
                                     {"$revenue", priceInDollars},
                                     {"currentScene", World::Get().SceneName()},
                                     {"cohort_day", Compose(GetCohortDay())}});
    MmpTracker::LogInAppPurchase(productId, static_cast<float>(priceInDollars), "USD");
}

// Reports what a video ad has earned. `microUnits` are millionths of the currency.
void AnalyticsTracker::LogAdEarned(std::string_view placement, int64_t adId, std::string_view currencyCode, int64_t microUnits) {
    double normalPrice = static_cast<double>(microUnits) / 1'000'000;
    LogEvent("VideoAdPaid", {{"currency_code", currencyCode},
                             {"price", microUnits},
                             {"normalPrice", normalPrice},
                             {"adId", Compose(adId)},
                             {"placement", placement}});
    MmpTracker::LogAdRevenue(placement, currencyCode, normalPrice);
}

void AnalyticsTracker::LogError(std::string_view message, std::string_view stackTrace) {
    ::LogError(message);
    ReportException(message, stackTrace);
}
