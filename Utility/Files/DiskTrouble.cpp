#include "Utility/Files/DiskTrouble.h"

#include "Utility/Guard.h"

#include <cerrno>
#include <system_error>

DiskTrouble GuardDisk(std::string_view step, FunctionRef<void()> write) {
    auto trouble = DiskTrouble::Refused;
    bool isDone = Guard(step, [&] {
        try {
            write();
        } catch (const std::system_error& failure) {
            int code = failure.code().value();
            if (code == ENOSPC || code == EDQUOT || code == EFBIG)
                trouble = DiskTrouble::Full;
            throw;
        }
    });
    return isDone ? DiskTrouble::None : trouble;
}
