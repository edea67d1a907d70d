#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"

#include <filesystem>
#include <fstream>
#include <map>

namespace {
constexpr int64_t MaxFileBytes = 4 << 20;

class FileAnalyticsClient final : public IAnalyticsClient {
public:
    void SetUserId(const std::string& userId) override {
        if (userId != _userId)
            _properties.clear();
        _userId = userId;
    }

    // Writes only properties that have changed.
    void SetUserProperty(std::string_view name, const Json& value, bool onlyOnce) override {
        auto text = value.ToText();
        auto& writtenText = _properties[std::string(name)];
        if (writtenText == text)
            return;
        writtenText = text;

        auto line = Json::Object();
        line.Set(onlyOnce ? "setOnce" : "set", name);
        line.Set("value", value);
        Write(std::move(line));
    }

    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        auto paramsJson = Json::Object();
        for (auto& [key, value] : params)
            paramsJson.Set(key, value);

        auto line = Json::Object();
        line.Set("event", name);
        line.Set("params", std::move(paramsJson));
        Write(std::move(line));
        _file.flush();
    }

private:
    void Write(Json line) {
        auto path = FileUtils::GetFilePath("analytics.jsonl");
        if (path != _path || _file.tellp() > MaxFileBytes || !_file)
            Open(path);
        line.Set("user", _userId);
        line.Set("time", GameTime::UtcNowTimestamp());
        _file << line.ToText() << '\n';
    }

    // Opens the file to add lines at its end. If it is too large, renames it and starts a new one.
    void Open(const std::string& path) {
        _path = path;
        _file.close();
        _file.clear();

        std::error_code error;
        std::filesystem::create_directories(FileUtils::DataFolder(), error);
        auto size = std::filesystem::file_size(path, error);
        if (!error && size > MaxFileBytes)
            std::filesystem::rename(path, path + ".old", error);
        _file.open(path, std::ios::app | std::ios::ate);
    }

    std::string _userId;
    std::map<std::string, std::string> _properties;
    std::string _path;
    std::ofstream _file;
};
}  // namespace

std::unique_ptr<IAnalyticsClient> CreateFileAnalyticsClient() { return std::make_unique<FileAnalyticsClient>(); }
