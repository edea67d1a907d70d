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

// Writes the saves in a background thread, so that the game doesn't stop while the disk is slow.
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

    // Replaces a text that still waits to be written.
    void Write(std::string text) {
        std::lock_guard lock(_mutex);
        _text = std::move(text);
        if (Preferences::OnlyFlushWrites)  // only in the test tool Journey: there is no thread, and Flush writes the text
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
    // Waits until everything is written.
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
    // The thread's loop. Before it stops, it writes the last text.
    void Run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _changed.wait(lock, [this] { return _text || _isStopping; });
            if (!_text)
                return;
            WriteNewest(lock);
        }
    }

    // Writes the waiting text. Releases the lock meanwhile, so that the game can already pass the next text.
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

    // Writes the file, and keeps its last text as the previous save, unless that is damaged.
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

// Compares the text with the checksum in its last line. Texts without one come from older versions of the game, and count as intact.
bool SaveGameFile::IsIntact(std::string_view text) {
    auto checksumPosition = text.rfind(ChecksumStart);
    if (checksumPosition == std::string_view::npos)
        return true;

    auto checksum = text.substr(checksumPosition + ChecksumStart.size());
    return Compose(Checksum(text.substr(0, checksumPosition))) == checksum;
}
