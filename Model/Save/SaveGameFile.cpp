#include "Model/Save/SaveGameFile.h"

#include "Utility/Files/FileUtils.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Guard.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"

#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

namespace {
constexpr std::string_view ChecksumStart = "\n//";

class Writer {
public:
    Writer() { FileUtils::DataFolder(); }  // the thread uses the folder's path until the end, so create the path first
    ~Writer() {
        {
            std::lock_guard lock(_mutex);
            _isStopping = true;
        }
        _changed.notify_all();
        if (_thread.joinable())
            _thread.join();
    }

    void Write(std::string text) {
        std::lock_guard lock(_mutex);
        _text = std::move(text);
        if (Preferences::OnlyFlushWrites)
            return;
        if (!_thread.joinable())
            _thread = std::thread([this] { Run(); });
        _changed.notify_all();
    }
    void Drop() {
        std::unique_lock lock(_mutex);
        _text.reset();
        _changed.wait(lock, [this] { return !_isWriting; });
    }
    void Flush() {
        std::unique_lock lock(_mutex);
        if (Preferences::OnlyFlushWrites && _text)
            WriteNewest(lock);
        _changed.wait(lock, [this] { return !_isWriting && !_text; });
    }
    std::optional<DiskTrouble> FindTrouble() {
        std::lock_guard lock(_mutex);
        return _isWriting || _text ? std::nullopt : std::optional(_trouble);
    }

private:
    void Run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _changed.wait(lock, [this] { return _text || _isStopping; });
            if (!_text)
                return;
            WriteNewest(lock);
        }
    }

    void WriteNewest(std::unique_lock<std::mutex>& lock) {
        auto text = std::move(*_text);
        _text.reset();
        _isWriting = true;
        lock.unlock();

        auto trouble = GuardDisk("saving the game", [&] { Replace(text); });
        // The disk is full: delete the previous save to make room for the new one.
        if (trouble == DiskTrouble::Full)
            trouble = GuardDisk("saving the game in place of an older one", [&] {
                FileUtils::DeleteFile(FileUtils::DataFolder(), SaveGameFile::PreviousName);
                FileUtils::WriteToFile(FileUtils::DataFolder(), SaveGameFile::Name, text);
            });

        lock.lock();
        _trouble = trouble;
        _isWriting = false;
        _changed.notify_all();
    }

    static void Replace(const std::string& text) {
        auto folder = FileUtils::DataFolder();
        Guard("keeping the previous save", [&] {
            auto oldText = FileUtils::ReadFromFile(folder, SaveGameFile::Name);
            if (oldText && !oldText->empty() && SaveGameFile::IsIntact(*oldText))
                FileUtils::WriteToFile(folder, SaveGameFile::PreviousName, *oldText);
        });
        FileUtils::WriteToFile(folder, SaveGameFile::Name, text);
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::optional<std::string> _text;
    bool _isWriting = false, _isStopping = false;
    DiskTrouble _trouble = DiskTrouble::None;  // result of the last attempt to write
    std::thread _thread;
};

Writer& TheWriter() {
    static Writer writer;
    return writer;
}
}  // namespace

void SaveGameFile::Write(std::string text) { TheWriter().Write(std::move(text)); }
void SaveGameFile::Flush() { TheWriter().Flush(); }
void SaveGameFile::Drop() { TheWriter().Drop(); }
std::optional<DiskTrouble> SaveGameFile::FindTrouble() { return TheWriter().FindTrouble(); }

void SaveGameFile::Delete() {
    TheWriter().Drop();
    for (auto name : {PreviousName, Name})
        FileUtils::DeleteFile(FileUtils::DataFolder(), name);
}

bool SaveGameFile::Read(std::vector<std::string>& texts) {
    bool isRead = true;
    for (auto name : {Name, PreviousName})
        isRead &= Guard("reading the saved game", [&] {
            if (auto text = FileUtils::ReadFromFile(FileUtils::DataFolder(), name))
                texts.push_back(std::move(*text));
        });
    return isRead;
}

std::string SaveGameFile::AddChecksum(std::string text) {
    auto lastLine = Compose(ChecksumStart, Checksum(text));
    text += lastLine;
    return text;
}

bool SaveGameFile::IsIntact(std::string_view text) {
    auto sealPosition = text.rfind(ChecksumStart);
    if (sealPosition == std::string_view::npos)
        return true;

    auto checksum = text.substr(sealPosition + ChecksumStart.size());
    return Compose(Checksum(text.substr(0, sealPosition))) == checksum;
}
