#include "SmallDisk.h"

#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdlib>
#include <filesystem>
#include <mutex>

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
std::atomic<bool> isActive = false;  // whether a SmallDisk exists
std::recursive_mutex mutex;          // protects everything below
std::string diskFolder;
uint64_t maxBytes = 0;
SmallDisk::Access allowed = SmallDisk::Access::ReadWrite;

std::string WholePath(const fs::path& path) {
    std::error_code error;
    return fs::weakly_canonical(fs::absolute(path, error), error).string();
}

bool IsOnDisk(const std::string& path) { return path == diskFolder || path.starts_with(diskFolder + "/"); }

uint64_t CountBytes() {
    uint64_t bytes = 0;
    std::error_code error;
    for (auto& entry : fs::recursive_directory_iterator(diskFolder, error))
        if (entry.is_regular_file(error))
            bytes += entry.file_size(error);
    return bytes;
}

// Returns the error code if the simulated disk refuses to read or change this path at the moment, otherwise 0.
int Refuse(const char* path, bool isChange) {
    if (!isActive)
        return 0;
    std::lock_guard lock(mutex);
    bool isRefused = allowed == SmallDisk::Access::None || (isChange && allowed == SmallDisk::Access::ReadOnly);
    if (!isRefused || !IsOnDisk(WholePath(path)))
        return 0;
    return allowed == SmallDisk::Access::None ? EIO : EROFS;
}

// Returns what a function of the C library returns for this error.
int FailWith(int error) {
    errno = error;
    return -1;
}
}  // namespace

SmallDisk::SmallDisk(std::string folder, uint64_t size, Access access) {
    std::lock_guard lock(mutex);
    if (isActive)
        std::abort();
    diskFolder = WholePath(folder);
    maxBytes = size;
    allowed = access;
    isActive = true;
}

SmallDisk::~SmallDisk() { isActive = false; }

void SmallDisk::SetSize(uint64_t size) {
    std::lock_guard lock(mutex);
    maxBytes = size;
}

void SmallDisk::SetAccess(Access access) {
    std::lock_guard lock(mutex);
    allowed = access;
}

// The functions below replace those of the C library in every program that is linked with this file.
extern "C" {
// Writes only what still has space on the simulated disk. Returns the number of written bytes, or -1 if the disk is full.
ssize_t write(int file, const void* bytes, size_t count) {
    if (isActive) {
        std::lock_guard lock(mutex);
        std::error_code error;
        auto path = fs::read_symlink("/proc/self/fd/" + std::to_string(file), error).string();
        if (IsOnDisk(path)) {
            uint64_t usedBytes = CountBytes();
            uint64_t freeBytes = usedBytes < maxBytes ? maxBytes - usedBytes : 0;
            if (freeBytes == 0 && count > 0)
                return FailWith(ENOSPC);
            count = std::min<uint64_t>(count, freeBytes);
        }
    }
    return syscall(SYS_write, file, bytes, count);
}

// Opens a file. Fails if the file is on the simulated disk, and this disk can't be read, or can't be written and the file may be changed.
int open(const char* path, int flags, ...) {
    va_list arguments;
    va_start(arguments, flags);
    mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(arguments, mode_t) : 0;
    va_end(arguments);

    bool isChange = (flags & O_ACCMODE) != O_RDONLY || flags & O_CREAT;
    if (int error = Refuse(path, isChange))
        return FailWith(error);
    return static_cast<int>(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}

int mkdir(const char* path, mode_t mode) {
    if (int error = Refuse(path, /*isChange=*/true))
        return FailWith(error);
    return static_cast<int>(syscall(SYS_mkdirat, AT_FDCWD, path, mode));
}

int unlink(const char* path) {
    if (int error = Refuse(path, /*isChange=*/true))
        return FailWith(error);
    return static_cast<int>(syscall(SYS_unlinkat, AT_FDCWD, path, 0));
}
}
