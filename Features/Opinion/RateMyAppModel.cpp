#include "Features/Opinion/RateMyAppModel.h"

#include "Model/Login/DynamicSettingsModel.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/ProgressionModel.h"
#include "Records/Login/LoginMessages.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Browser/Browser.h"
#include "Services/Preferences/UserKeystore.h"
#include "Services/Store/Store.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

namespace {
constexpr std::string_view RateAppPopupKey = "RateMyAppShownKey";
}  // namespace

void RateMyAppModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    _settings = loginResponse.dynSett.platformSettings.rateMyAppSettings;
}

// Returns whether to ask the player to rate the game in the store: after several wins in a row, and then not again for some days.
bool RateMyAppModel::ShouldShow() const {
    if (!_settings.enabled || LastLevelWon() < _settings.unlockLevel ||
        ProgressionModel::Instance().CurrentWinningStreak() < _settings.numberWinningStreaks)
        return false;

    bool wasShown = UserKeystore::HasKey(RateAppPopupKey);
    if (!wasShown)
        return true;
    int64_t nextTime = UserKeystore::GetLong(RateAppPopupKey) + _settings.delayRateUsInDays * Millis::Day;
    return nextTime < GameTime::UtcNowTimestamp();
}

void RateMyAppModel::OnShown(bool confirmRate) {
    int64_t shownTimestamp = GameTime::UtcNowTimestamp();
    if (!confirmRate)  // store an earlier time, so that the popup comes back after the shorter delay
        shownTimestamp -= (_settings.delayRateUsInDays - _settings.laterDelayInDays) * Millis::Day;
    UserKeystore::AddLong(RateAppPopupKey, shownTimestamp);
}

void RateMyAppModel::OnConfirmRate() {
    AnalyticsTracker::LogEvent("RateMyGame", {{"action", "rate_us"}});
    OnShown(/*confirmRate=*/true);
    if (!IStore::Instance().AskForReview())
        Browser::Open(DynamicSettingsModel::Instance().DynamicSettings.platformSettings.storeLink);
}

void RateMyAppModel::OnLaterRate() {
    AnalyticsTracker::LogEvent("RateMyGame", {{"action", "later"}});
    OnShown(/*confirmRate=*/false);
}

MODEL(RateMyAppModel)
