#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"

#include <filesystem>
#include <fstream>

namespace {
constexpr uintmax_t LargestFile = 4 << 20;

class FileAnalyticsClient final : public IAnalyticsClient {
public:
    void SetUserId(const std::string& userId) override { _userId = userId; }

    void SetUserProperty(std::string_view name, const Json& value, bool onlyOnce) override {
        auto line = Json::Object();
        line.Set(onlyOnce ? "setOnce" : "set", name);
        line.Set("value", value);
        Write(std::move(line));
    }

    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        auto line = Json::Object();
        line.Set("event", name);
        auto all = Json::Object();
        for (auto& [key, value] : params)
            all.Set(key, value);
        line.Set("params", std::move(all));
        Write(std::move(line));
    }

private:
    void Write(Json line) {
        std::error_code error;
        auto path = FileUtils::GetFilePath("analytics.jsonl");
        if (std::filesystem::file_size(path, error) > LargestFile && !error)
            std::filesystem::rename(path, path + ".old", error);
        std::filesystem::create_directories(FileUtils::DataFolder(), error);
        line.Set("user", _userId);
        line.Set("time", GameTime::UtcNowTimestamp());
        std::ofstream(path, std::ios::app) << line.ToText() << '\n';
    }

    std::string _userId;
};
}  // namespace

std::unique_ptr<IAnalyticsClient> CreateFileAnalyticsClient() { return std::make_unique<FileAnalyticsClient>(); }
