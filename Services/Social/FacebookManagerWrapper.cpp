/*
 * Passes marketing events, purchases and logins on to Facebook's library, and loads profile
 * pictures over HTTP. Events take their player data from AnalyticsTracker::Subject at the moment
 * of the call. Everything depends on `_service`, which is null until OnInitialized; pictures from
 * memory or a recent file work without it.
 */
#include "Services/Social/FacebookManagerWrapper.h"

#include "Engine/Network/Http.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

FacebookManagerWrapper& FacebookManagerWrapper::Instance() {
    // Never deleted, so it stays valid while other static objects are destroyed at exit.
    static auto& instance = *new FacebookManagerWrapper;
    return instance;
}

// ---- Events

// Adds the parameters that every event contains. Replaces parameters of the same name.
AnalyticsParams FacebookManagerWrapper::AppendMandatoryEvents(AnalyticsParams params) {
    auto& player = AnalyticsTracker::Subject;
    AnalyticsParams always = {{"cohortDay", AnalyticsTracker::GetCohortDay()},
                              {"myLtv", player.totalAmountSpent + player.totalVideoAdPaid},
                              {"userLevel", player.userLevel}};
    for (auto& param : always) {
        // Erasing first keeps each name unique and lets the value from here win: a caller's own
        // "userLevel" is dropped.
        std::erase_if(params, [&](auto& other) { return other.first == param.first; });
        params.push_back(std::move(param));
    }
    return params;
}

void FacebookManagerWrapper::LogEvent(std::string_view eventName, int totalSum, AnalyticsParams params) {
    if (_service)
        Guard("Facebook event", [&] { _service->LogAppEvent(eventName, totalSum, AppendMandatoryEvents(std::move(params))); });
}

void FacebookManagerWrapper::OnLevelFinished(bool won, int journeyLevel) {
    auto& player = AnalyticsTracker::Subject;
    // Lost levels send nothing. The level number travels as the event's value.
    if (won)
        LogEvent("LevelFinished", journeyLevel, {{"totalWatchedAds", player.totalAdsWatched}, {"totalPayer", player.totalAmountSpent}});
}

void FacebookManagerWrapper::LogInAppPurchase(float priceValue, std::string_view currencyCode) {
    if (_service)
        Guard("Facebook purchase", [&] { _service->LogPurchase(priceValue, currencyCode, AppendMandatoryEvents({})); });
}

void FacebookManagerWrapper::LogAdWatched(std::string_view placement) {
    auto& player = AnalyticsTracker::Subject;
    LogEvent("WatchedAd", player.totalAdsWatched,
             {{"totalWatchedAds", player.totalAdsWatched}, {"totalPayer", player.totalAmountSpent}, {"placement", placement}});
}

// Doesn't go through LogEvent, whose sum is an int: a revenue of 0.004 would arrive as 0.
void FacebookManagerWrapper::LogAdPaid(std::string_view placement, std::string_view currency, double revenue) {
    if (_service)
        Guard("Facebook event", [&] {
            _service->LogAppEvent("AdImpression", revenue, AppendMandatoryEvents({{"fb_currency", currency}}));
        });
}

// ---- Login

Answer<AccountLogin> FacebookManagerWrapper::LogIn() {
    // The empty userId tells the caller that there was no login.
    if (!_service)
        co_return AccountLogin();
    auto answer = std::make_shared<std::optional<AccountLogin>>();  // shared, because the answer may come after this coroutine has ended
    _service->LogIn("public_profile", {*this, [answer](const AccountLogin& login) { *answer = login; }});
    co_await Until([answer] { return answer->has_value(); });
    co_return **answer;
}

void FacebookManagerWrapper::LogOut() {
    if (_service)
        _service->LogOut();
}

// ---- Profile pictures

std::string FacebookManagerWrapper::GetCachedProfileImagePath(int64_t facebookId) const {
    // Player 42 gets "fb_42_200_x_200.png". With the size in the name, a new PicWidth or PicHeight
    // doesn't pick up old files of another size.
    return Compose("fb_", facebookId, "_", PicWidth, "_x_", PicHeight, ".png");
}

namespace {
std::optional<std::string> ReadRecentFile(const std::string& name) {
    constexpr auto MaxAge = std::chrono::days(15);
    std::error_code error;
    // With `error` passed in, a missing file doesn't throw; it counts as not recent, like a file
    // of 16 days.
    auto writeTime = std::filesystem::last_write_time(FileUtils::GetFilePath(name), error);
    auto age = std::chrono::file_clock::now() - writeTime;
    if (error || age > MaxAge)
        return std::nullopt;
    return FileUtils::ReadFromFile(name);
}
}  // namespace

// Returns the profile picture of a player, and keeps it for the next call and for the next start of the game.
Answer<TextureId> FacebookManagerWrapper::FetchPicture(int64_t facebookId) {
    auto cached = _cachedProfilePics.find(facebookId);
    if (cached != _cachedProfilePics.end())
        co_return cached->second;

    auto texture = TextureId::None;
    auto createTexture = [&](const std::string& file) {
        // The right side runs first, so if decoding throws, no entry is added to the map and a
        // later call can try again.
        return Guard("a player's picture", [&] { texture = _cachedProfilePics[facebookId] = Textures::AddPicture(Picture::Decode(file)); });
    };
    auto name = GetCachedProfileImagePath(facebookId);
    auto savedFile = ReadRecentFile(name);
    // A saved file that can't be decoded counts as missing, and the picture is fetched from the
    // network again.
    bool hasSavedPicture = savedFile && createTexture(*savedFile);
    if (hasSavedPicture || !_service)
        co_return texture;

    // The picture address answers with a redirect to the image itself, so redirects must be
    // followed. The limit of 4u << 20 is 4,194,304 bytes.
    auto answer = co_await Http::Send(
        {.url = Compose(_service->GraphAddress(), "/", facebookId, "/picture?type=square&height=", PicHeight, "&width=", PicWidth),
         .maxBytes = 4u << 20,
         .followRedirects = true});
    bool hasNewPicture = answer.Succeeded() && createTexture(answer.body);
    // Only data that could be decoded is saved. Writing the file also restarts its 15 days. If
    // saving fails, the texture is still returned.
    if (hasNewPicture)
        Guard("keeping a player's picture", [&] { FileUtils::WriteToFile(FileUtils::DataFolder(), name, answer.body); });
    co_return texture;
}
