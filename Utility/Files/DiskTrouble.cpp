#include "Utility/Files/DiskTrouble.h"

#include "Utility/Guard.h"

#include <cerrno>
#include <system_error>

static bool MeansFullDisk(const std::system_error& error) {
    int code = error.code().value();
    return code == ENOSPC || code == EDQUOT || code == EFBIG;
}

// Calls `write`, which writes files. If that fails, logs the error under the name `step` instead of throwing it, and returns whether the
// disk is full or refuses for another reason.
DiskTrouble GuardDisk(std::string_view step, FunctionRef<void()> write) {
    bool isDiskFull = false;
    bool isWritten = Guard(step, [&] {
        try {
            write();
        } catch (const std::system_error& error) {
            isDiskFull = MeansFullDisk(error);
            throw;  // Guard() catches and logs it
        }
    });

    if (isWritten)
        return DiskTrouble::None;
    return isDiskFull ? DiskTrouble::Full : DiskTrouble::Refused;
}
