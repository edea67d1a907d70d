#include "Utility/Files/Preferences.h"

#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"

#include <algorithm>
#include <charconv>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace {
using Value = std::shared_ptr<const std::string>;  // null: there is none

// Letters, digits and a few signs stand for themselves, so that a person finds the file of a key.
std::string FileOf(std::string_view key) {
    std::string name = "preferences/";
    for (unsigned char letter : key) {
        bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                       letter == '_' || letter == '-';
        if (isPlain)
            name += static_cast<char>(letter);
        else
            name += {'%', "0123456789ABCDEF"[letter >> 4], "0123456789ABCDEF"[letter & 15]};
    }
    return name;
}

// The key of such a file.
std::string KeyOf(std::string_view file) {
    std::string key;
    for (size_t i = 0; i < file.size(); ++i) {
        unsigned letter = static_cast<unsigned char>(file[i]);
        if (letter == '%' && i + 2 < file.size()) {
            std::from_chars(file.data() + i + 1, file.data() + i + 3, letter, 16);
            i += 2;
        }
        key += static_cast<char>(letter);
    }
    return key;
}

class Store {
public:
    Store() { FileUtils::DataFolder(); }  // whatever is needed up to the end is made before
    ~Store() {
        Flush();
        {
            std::lock_guard lock(_lock);
            _isEnding = true;
        }
        _changed.notify_all();
        if (_writer.joinable())
            _writer.join();
    }

    Value Get(std::string_view key) {
        std::lock_guard lock(_lock);
        auto found = _values.find(key);
        if (found == _values.end()) {
            auto text = FileUtils::ReadFromFile(FileUtils::DataFolder(), FileOf(key));
            found = _values.emplace(key, text ? std::make_shared<const std::string>(std::move(*text)) : nullptr).first;
        }
        return found->second;
    }

    void Set(std::string_view key, Value value) {
        std::lock_guard lock(_lock);
        _values.insert_or_assign(std::string(key), std::move(value));
        TryFailedAgain();
        if (std::find(_unwritten.begin(), _unwritten.end(), key) == _unwritten.end())
            _unwritten.emplace_back(key);
        if (Preferences::OnlyFlushWrites)
            return;
        if (!_writer.joinable())
            _writer = std::thread([this] { Run(); });
        _changed.notify_all();
    }

    void DeleteAll(std::initializer_list<std::string_view> except) {
        std::vector<std::string> keys;
        std::error_code error;
        for (auto& entry : std::filesystem::directory_iterator(FileUtils::GetFilePath("preferences"), error))
            if (entry.path().extension() != ".new")
                keys.push_back(KeyOf(entry.path().filename().string()));
        {
            std::lock_guard lock(_lock);
            for (auto& [key, value] : _values)
                if (value)
                    keys.push_back(key);
        }
        for (auto& key : keys)
            if (std::find(except.begin(), except.end(), key) == except.end())
                Set(key, nullptr);
    }

    bool Flush() {
        std::unique_lock lock(_lock);
        TryFailedAgain();
        while (Preferences::OnlyFlushWrites && !_unwritten.empty())
            WriteNext(lock);
        _changed.notify_all();
        _rested.wait(lock, [this] { return _unwritten.empty(); });
        return _failed.empty();
    }

    void Lose(size_t written) {
        std::unique_lock lock(_lock);
        for (; written > 0 && !_unwritten.empty(); --written)
            WriteNext(lock);
        _unwritten.clear();
        _failed.clear();
    }

    void Reload() {
        Flush();
        std::lock_guard lock(_lock);
        _values.clear();
        _failed.clear();
        _troubles.clear();
    }

    std::optional<DiskTrouble> FindTrouble(std::string_view key) {
        std::lock_guard lock(_lock);
        if (std::find(_unwritten.begin(), _unwritten.end(), key) != _unwritten.end())
            return {};
        auto found = _troubles.find(key);
        return found == _troubles.end() ? DiskTrouble::None : found->second;
    }

private:
    void TryFailedAgain() {
        _unwritten.insert(_unwritten.begin(), _failed.begin(), _failed.end());
        _failed.clear();
    }

    void Run() {
        std::unique_lock lock(_lock);
        while (true) {
            _changed.wait(lock, [this] { return !_unwritten.empty() || _isEnding; });
            if (_unwritten.empty())
                return;
            WriteNext(lock);
        }
    }

    // The key stays in the list until its newest value is on the disk.
    void WriteNext(std::unique_lock<std::mutex>& lock) {
        auto key = _unwritten.front();
        auto value = _values[key];
        lock.unlock();
        auto trouble = Write(key, value);
        lock.lock();
        auto done = std::find(_unwritten.begin(), _unwritten.end(), key);
        _troubles[key] = trouble;
        if (trouble != DiskTrouble::None)
            _failed.push_back(key);
        if (trouble != DiskTrouble::None || _values[key] == value)
            _unwritten.erase(done);
        if (_unwritten.empty())
            _rested.notify_all();
    }

    static DiskTrouble Write(const std::string& key, const Value& value) {
        return GuardDisk(Compose("preference ", key), [&] {
            if (value)
                FileUtils::WriteToFile(FileUtils::DataFolder(), FileOf(key), *value);
            else
                FileUtils::DeleteFile(FileUtils::DataFolder(), FileOf(key));
        });
    }

    std::mutex _lock;
    std::condition_variable _changed, _rested;
    std::map<std::string, Value, std::less<>> _values;
    std::deque<std::string> _unwritten, _failed;
    std::map<std::string, DiskTrouble, std::less<>> _troubles;  // of the last try
    bool _isEnding = false;
    std::thread _writer;
};

Store& TheStore() {
    static Store store;
    return store;
}

template <class T>
T NumberOf(const Value& value) {
    T number = 0;
    if (value)
        std::from_chars(value->data(), value->data() + value->size(), number);
    return number;
}
}  // namespace

bool Preferences::HasKey(std::string_view key) { return TheStore().Get(key) != nullptr; }
int64_t Preferences::GetInt(std::string_view key) { return NumberOf<int64_t>(TheStore().Get(key)); }
double Preferences::GetFloat(std::string_view key) { return NumberOf<double>(TheStore().Get(key)); }

std::string Preferences::GetString(std::string_view key) {
    auto value = TheStore().Get(key);
    return value ? *value : std::string();
}

void Preferences::SetInt(std::string_view key, int64_t value) { SetString(key, Compose(value)); }
void Preferences::SetFloat(std::string_view key, double value) { SetString(key, Compose(value)); }

void Preferences::SetString(std::string_view key, std::string value) {
    TheStore().Set(key, std::make_shared<const std::string>(std::move(value)));
}

void Preferences::DeleteKey(std::string_view key) { TheStore().Set(key, nullptr); }
void Preferences::DeleteAll(std::initializer_list<std::string_view> except) { TheStore().DeleteAll(except); }
bool Preferences::Flush() { return TheStore().Flush(); }
void Preferences::Reload() { TheStore().Reload(); }
void Preferences::Lose(size_t written) { TheStore().Lose(written); }
std::optional<DiskTrouble> Preferences::FindTrouble(std::string_view key) { return TheStore().FindTrouble(key); }
