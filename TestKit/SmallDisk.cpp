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
std::atomic<bool> isThere = false;
std::recursive_mutex mutex;  // protects everything below
std::string place;
uint64_t mostBytes = 0;
SmallDisk::Access allowed = SmallDisk::Access::ReadWrite;

std::string WholePath(const fs::path& path) {
    std::error_code error;
    return fs::weakly_canonical(fs::absolute(path, error), error).string();
}

bool IsBelow(const std::string& path) { return path == place || path.starts_with(place + "/"); }

uint64_t CountBytes() {
    uint64_t bytes = 0;
    std::error_code error;
    for (auto& entry : fs::recursive_directory_iterator(place, error))
        if (entry.is_regular_file(error))
            bytes += entry.file_size(error);
    return bytes;
}

// Returns the error code if the simulated disk refuses to read or change this path at the moment, otherwise 0.
int Refuse(const char* path, bool isChange) {
    if (!isThere)
        return 0;
    std::lock_guard lock(mutex);
    bool isRefused = allowed == SmallDisk::Access::None || (isChange && allowed == SmallDisk::Access::ReadOnly);
    if (!isRefused || !IsBelow(WholePath(path)))
        return 0;
    return allowed == SmallDisk::Access::None ? EIO : EROFS;
}

long Answer(int error) {
    errno = error;
    return -1;
}
}  // namespace

SmallDisk::SmallDisk(std::string folder, uint64_t size, Access access) {
    std::lock_guard lock(mutex);
    if (isThere)
        std::abort();
    place = WholePath(folder);
    mostBytes = size;
    allowed = access;
    isThere = true;
}

SmallDisk::~SmallDisk() { isThere = false; }

void SmallDisk::SetSize(uint64_t size) {
    std::lock_guard lock(mutex);
    mostBytes = size;
}

void SmallDisk::SetAccess(Access access) {
    std::lock_guard lock(mutex);
    allowed = access;
}

// The functions below replace those of the C library in every program that is linked with this file.
extern "C" {
ssize_t write(int file, const void* bytes, size_t count) {
    if (isThere) {
        std::lock_guard lock(mutex);
        std::error_code error;
        if (IsBelow(fs::read_symlink("/proc/self/fd/" + std::to_string(file), error).string())) {
            auto used = CountBytes();
            uint64_t left = used < mostBytes ? mostBytes - used : 0;
            if (left == 0 && count > 0)
                return Answer(ENOSPC);
            count = std::min<uint64_t>(count, left);
        }
    }
    return syscall(SYS_write, file, bytes, count);
}

int open(const char* path, int flags, ...) {
    va_list arguments;
    va_start(arguments, flags);
    mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(arguments, mode_t) : 0;
    va_end(arguments);
    if (int error = Refuse(path, (flags & O_ACCMODE) != O_RDONLY || flags & O_CREAT))
        return static_cast<int>(Answer(error));
    return static_cast<int>(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}

int mkdir(const char* path, mode_t mode) {
    if (int error = Refuse(path, true))
        return static_cast<int>(Answer(error));
    return static_cast<int>(syscall(SYS_mkdirat, AT_FDCWD, path, mode));
}

int unlink(const char* path) {
    if (int error = Refuse(path, true))
        return static_cast<int>(Answer(error));
    return static_cast<int>(syscall(SYS_unlinkat, AT_FDCWD, path, 0));
}
}
