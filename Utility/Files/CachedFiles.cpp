#include "Utility/Files/CachedFiles.h"

#include "Utility/Contains.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Log.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

namespace {
using Text = std::shared_ptr<const std::string>;  // null if the file doesn't exist

// The cached files, and the background thread that writes them.
class Store {
public:
    struct File {
        Text text;
        FileAccess access = FileAccess::Everyone;
    };

    Store() { FileUtils::DataFolder(); }  // finds the data folder now, because the destructor still writes to it at the program's end
    ~Store() {
        Flush();
        {
            std::lock_guard lock(_lock);
            _isStopping = true;
        }
        _changed.notify_all();
        if (_writer.joinable())
            _writer.join();
    }

    Text Get(std::string_view name) {
        std::lock_guard lock(_lock);
        auto cached = _files.find(name);
        if (cached != _files.end())
            return cached->second.text;

        auto text = FileUtils::ReadFromFile(name);
        File file{text ? std::make_shared<const std::string>(std::move(*text)) : nullptr};
        return _files.emplace(name, std::move(file)).first->second.text;
    }

    // Changes a file in the cache. The background thread writes it, together with the files that couldn't be written before.
    void Set(std::string_view name, File file) {
        std::lock_guard lock(_lock);
        _files.insert_or_assign(std::string(name), std::move(file));

        RetryFailed();
        bool isWaiting = Contains(_unwritten, name);
        if (!isWaiting)
            _unwritten.emplace_back(name);
        if (Preferences::OnlyFlushWrites)
            return;

        if (!_writer.joinable())
            _writer = std::thread([this] { Run(); });
        _changed.notify_all();
    }

    void AddNames(std::string_view folder, std::vector<std::string>& names) {
        std::lock_guard lock(_lock);
        for (auto& [name, file] : _files)
            if (file.text && name.starts_with(folder))
                names.push_back(name);
    }

    // Waits until all changed files are written. Returns false if some of them couldn't be written. With OnlyFlushWrites, there is no
    // background thread, and this function writes the files itself.
    bool Flush() {
        std::unique_lock lock(_lock);
        // Wait for the background thread first. A write that is failing right now,
        // because the disk was full a moment ago, then gets another try.
        _becameIdle.wait(lock, [this] { return Preferences::OnlyFlushWrites || _unwritten.empty(); });
        RetryFailed();

        while (Preferences::OnlyFlushWrites && !_unwritten.empty())
            WriteNext(lock);
        _changed.notify_all();
        _becameIdle.wait(lock, [this] { return _unwritten.empty(); });
        return _failed.empty();
    }

    // For tests: behaves as if the program were killed after it has written this many files.
    void SimulateKill(size_t written) {
        std::unique_lock lock(_lock);
        for (; written > 0 && !_unwritten.empty(); --written)
            WriteNext(lock);
        _unwritten.clear();
        _failed.clear();
    }

    void Reload() {
        Flush();
        std::lock_guard lock(_lock);
        _files.clear();
        _failed.clear();
        _troubles.clear();
    }

    // Returns how the last write of a file has ended, or nothing if the file is still waiting to be written.
    std::optional<DiskTrouble> FindTrouble(std::string_view name) {
        std::lock_guard lock(_lock);
        bool isWaiting = Contains(_unwritten, name);
        if (isWaiting)
            return std::nullopt;
        auto trouble = _troubles.find(name);
        return trouble == _troubles.end() ? DiskTrouble::None : trouble->second;
    }

private:
    void RetryFailed() {
        _unwritten.insert(_unwritten.begin(), _failed.begin(), _failed.end());
        _failed.clear();
    }

    void Run() {
        std::unique_lock lock(_lock);
        while (true) {
            _changed.wait(lock, [this] { return !_unwritten.empty() || _isStopping; });
            if (_unwritten.empty())
                return;
            WriteNext(lock);
        }
    }

    // Writes the first file of `_unwritten`. If the file was changed meanwhile, its name stays in the list, so that it is written again.
    void WriteNext(std::unique_lock<std::mutex>& lock) {
        auto name = _unwritten.front();
        auto file = _files[name];
        lock.unlock();
        auto trouble = Write(name, file);
        lock.lock();

        _troubles[name] = trouble;
        bool hasFailed = trouble != DiskTrouble::None;
        if (hasFailed)
            _failed.push_back(name);
        bool isNewestText = !hasFailed && _files[name].text == file.text;
        if (hasFailed || isNewestText)
            _unwritten.erase(std::find(_unwritten.begin(), _unwritten.end(), name));
        if (_unwritten.empty())
            _becameIdle.notify_all();
    }

    static DiskTrouble Write(const std::string& name, const File& file) {
        return GuardDisk(Compose("writing ", name), [&] {
            if (file.text)
                FileUtils::WriteToFile(FileUtils::DataFolder(), name, *file.text, file.access);
            else
                FileUtils::DeleteFile(FileUtils::DataFolder(), name);
        });
    }

    std::mutex _lock;
    std::condition_variable _changed, _becameIdle;
    std::map<std::string, File, std::less<>> _files;
    std::deque<std::string> _unwritten, _failed;
    std::map<std::string, DiskTrouble, std::less<>> _troubles;  // result of the last write
    bool _isStopping = false;
    std::thread _writer;
};

Store& TheStore() {
    static Store store;
    return store;
}
}  // namespace

bool CachedFiles::Has(std::string_view name) { return TheStore().Get(name) != nullptr; }

std::optional<std::string> CachedFiles::Read(std::string_view name) {
    auto text = TheStore().Get(name);
    return text ? std::optional(*text) : std::nullopt;
}

void CachedFiles::Write(std::string_view name, std::optional<std::string> text, FileAccess access) {
    TheStore().Set(name, {text ? std::make_shared<const std::string>(std::move(*text)) : nullptr, access});
}

std::vector<std::string> CachedFiles::Names(std::string_view folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : std::filesystem::directory_iterator(FileUtils::GetFilePath(folder), error))
        if (entry.path().extension() != ".new")
            names.push_back(Compose(folder, "/", entry.path().filename().string()));
    TheStore().AddNames(Compose(folder, "/"), names);
    return names;
}

bool CachedFiles::Flush() { return TheStore().Flush(); }
void CachedFiles::Reload() { TheStore().Reload(); }
void CachedFiles::SimulateKill(size_t written) { TheStore().SimulateKill(written); }
std::optional<DiskTrouble> CachedFiles::FindTrouble(std::string_view name) { return TheStore().FindTrouble(name); }
