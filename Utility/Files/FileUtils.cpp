#include "Utility/Files/FileUtils.h"

#include "Utility/Log.h"

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <stdexcept>
#include <system_error>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
std::mutex folderLock;
std::string dataFolder;

std::string FindDataFolder() {
    auto isAbsolutePath = [](const char* path) { return path && *path == '/'; };
    const char* dataHome = std::getenv("XDG_DATA_HOME");
    if (isAbsolutePath(dataHome))
        return Compose(std::string_view(dataHome), "/quilted-lantern");
    const char* home = std::getenv("HOME");
    if (isAbsolutePath(home))
        return Compose(std::string_view(home), "/.local/share/quilted-lantern");
    throw std::runtime_error("there is no home folder to keep the player's data in");
}

// Throws an error with the reason that the last system call has left in errno.
[[noreturn]] void Fail(std::string_view step, const std::string& path) {
    int error = errno;
    throw std::system_error(error, std::generic_category(), Compose("can't ", step, " ", path));
}

class File {
public:
    File(const std::string& path, int flags, mode_t mode = 0) : _path(path), _handle(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    File(const File&) = delete;
    ~File() {
        if (_handle >= 0)
            close(_handle);
    }

    bool IsOpen() const { return _handle >= 0; }
    int Handle() const { return _handle; }

    void Write(std::string_view text) {
        while (!text.empty()) {
            ssize_t written = write(_handle, text.data(), text.size());
            if (written < 0 && errno != EINTR)
                Fail("write", _path);
            if (written > 0)
                text.remove_prefix(static_cast<size_t>(written));
        }
    }
    void Sync() {
        if (fsync(_handle) != 0)
            Fail("sync", _path);
    }

private:
    const std::string& _path;
    int _handle;
};

void SyncFolder(const std::string& folder) {
    File file(folder, O_RDONLY | O_DIRECTORY);
    if (!file.IsOpen())
        Fail("open", folder);
    file.Sync();
}

// Creates the folder and all missing ones above it. A new folder only survives a crash once its parent folder has been synced.
void MakeFolder(const fs::path& folder, FileAccess access) {
    if (folder.empty() || fs::is_directory(folder))
        return;

    MakeFolder(folder.parent_path(), FileAccess::Everyone);
    mode_t mode = access == FileAccess::OwnerOnly ? 0700 : 0777;
    if (mkdir(folder.c_str(), mode) != 0 && errno != EEXIST)
        Fail("make", folder.string());
    SyncFolder(folder.has_parent_path() ? folder.parent_path().string() : ".");
}

// Returns whether the path still leads to the opened file, and not to another one that has replaced it.
bool IsStillAt(const File& file, const std::string& path) {
    struct stat opened, current;
    return fstat(file.Handle(), &opened) == 0 && lstat(path.c_str(), &current) == 0 && opened.st_ino == current.st_ino &&
           opened.st_dev == current.st_dev;
}

// Writes the text to the file `beside` and renames it to `path`. If another thread or process is writing the same
// file, waits for its lock. After that, the locked file has been renamed, so opens `beside` again. A symbolic link at
// `beside` is deleted, never followed: it could lead to a file that isn't ours.
void WriteAndRename(const std::string& path, const std::string& beside, std::string_view text, FileAccess access) {
    mode_t mode = access == FileAccess::OwnerOnly ? 0600 : 0666;
    while (true) {
        File file(beside, O_WRONLY | O_CREAT | O_NOFOLLOW, mode);
        if (!file.IsOpen()) {
            bool isSymbolicLink = errno == ELOOP;
            if (isSymbolicLink && unlink(beside.c_str()) == 0)
                continue;
            Fail("create", beside);
        }
        while (flock(file.Handle(), LOCK_EX) != 0)
            if (errno != EINTR)
                Fail("lock", beside);
        if (!IsStillAt(file, beside))
            continue;

        try {
            if (ftruncate(file.Handle(), 0) != 0)
                Fail("empty", beside);
            file.Write(text);
            file.Sync();
            if (rename(beside.c_str(), path.c_str()) != 0)
                Fail("replace", path);
        } catch (...) {
            unlink(beside.c_str());
            throw;
        }
        return;
    }
}
}  // namespace

void FileUtils::SetDataFolder(std::string_view folder) {
    std::lock_guard lock(folderLock);
    dataFolder = folder;
}

std::string FileUtils::DataFolder() {
    std::lock_guard lock(folderLock);
    if (dataFolder.empty()) {
        dataFolder = FindDataFolder();
        chmod(dataFolder.c_str(), 0700);  // if the folder exists: earlier versions created it readable for other users
    }
    return dataFolder;
}

std::string FileUtils::GetFilePath(std::string_view fileName) { return Join(DataFolder(), fileName); }

// Makes sure that only one running game uses the player's data. Returns false if another one still uses it after `patience` seconds.
bool FileUtils::LockDataFolder(double patience) {
    static std::string lockedFolder;
    auto folder = DataFolder();
    if (lockedFolder == folder)
        return true;
    MakeFolder(folder, FileAccess::OwnerOnly);

    // Lock the folder itself instead of a lock file, because that works on a full disk, too. The handle stays open on purpose: the
    // system releases the lock when the program ends.
    int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0)
        Fail("open", folder);
    auto deadline = std::chrono::steady_clock::now() + std::chrono::duration<double>(patience);
    while (flock(handle, LOCK_EX | LOCK_NB) != 0) {
        bool isLockedByAnother = errno == EWOULDBLOCK;
        if (!isLockedByAnother && errno != EINTR)
            Fail("lock", folder);
        if (std::chrono::steady_clock::now() >= deadline) {
            close(handle);
            return false;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    lockedFolder = folder;
    return true;
}

// Returns whether a name, which may come from a server, leads to a file below its folder and not out of it, as "../" would.
bool FileUtils::IsSafeRelativePath(std::string_view name) {
    constexpr std::string_view ForbiddenCharacters("\\\0", 2);
    if (name.find_first_of(ForbiddenCharacters) != name.npos)
        return false;

    // An empty part means that the name is empty, begins or ends with a slash, or has two slashes in a row.
    size_t start = 0;
    while (start <= name.size()) {
        size_t end = std::min(name.find('/', start), name.size());
        auto part = name.substr(start, end - start);
        if (part.empty() || part == "." || part == "..")
            return false;
        start = end + 1;
    }
    return true;
}

std::string FileUtils::Join(std::string_view folder, std::string_view name) {
    if (!IsSafeRelativePath(name))
        throw std::invalid_argument(Compose("\"", name, "\" is no name of a file below ", folder));
    return Compose(folder, "/", name);
}

void FileUtils::WriteToFile(std::string_view folder, std::string_view name, std::string_view text, FileAccess access) {
    auto path = Join(folder, name);
    auto parentFolder = fs::path(path).parent_path();
    MakeFolder(parentFolder, access);
    WriteAndRename(path, path + ".new", text, access);
    SyncFolder(parentFolder.string());
}

std::optional<std::string> FileUtils::ReadFromFile(std::string_view folder, std::string_view name) {
    auto path = Join(folder, name);
    File file(path, O_RDONLY);
    if (!file.IsOpen()) {
        bool isMissing = errno == ENOENT || errno == ENOTDIR;
        if (isMissing)
            return std::nullopt;
        Fail("open", path);
    }
    struct stat status;
    if (fstat(file.Handle(), &status) != 0)
        Fail("read", path);

    std::string text;
    text.resize(static_cast<size_t>(status.st_size) + 1);  // one byte more, so that the loop finds the end without growing the text
    size_t size = 0;
    while (true) {
        ssize_t count = read(file.Handle(), text.data() + size, text.size() - size);
        if (count < 0 && errno != EINTR)
            Fail("read", path);
        if (count == 0)
            break;
        if (count > 0)
            size += static_cast<size_t>(count);
        if (size == text.size())
            text.resize(size * 2);
    }
    text.resize(size);
    return text;
}

void FileUtils::DeleteFile(std::string_view folder, std::string_view name) {
    auto path = Join(folder, name);
    if (unlink(path.c_str()) == 0)
        SyncFolder(fs::path(path).parent_path().string());
    else if (errno != ENOENT && errno != ENOTDIR)
        Fail("delete", path);
}
