#include "Utility/Files/DiskTrouble.h"

#include "Utility/Guard.h"

#include <cerrno>
#include <system_error>

DiskTrouble GuardDisk(std::string_view step, FunctionRef<void()> write) {
    auto trouble = DiskTrouble::Refused;
    bool isWritten = Guard(step, [&] {
        try {
            write();
        } catch (const std::system_error& failure) {
            int code = failure.code().value();
            bool isFull = code == ENOSPC || code == EDQUOT || code == EFBIG;
            if (isFull)
                trouble = DiskTrouble::Full;
            throw;
        }
    });
    return isWritten ? DiskTrouble::None : trouble;
}
