#pragma once

#include <cstdint>
#include <string>

// Simulates a small disk for one folder: once the files in the folder have `size` bytes in total, writing to them fails as on a full disk.
// All other files are unaffected, for example those of a server in the same program. Needs no special rights, and also works for root.
// Only one SmallDisk can exist at a time.
//
//     SmallDisk disk(FileUtils::DataFolder());  // full from now on
//     …
//     disk.SetSize(1 << 20);                    // has space again
class SmallDisk {
public:
    enum class Access : uint8_t { ReadWrite, ReadOnly, None };

    explicit SmallDisk(std::string folder, uint64_t size = 0, Access access = Access::ReadWrite);
    ~SmallDisk();
    SmallDisk(const SmallDisk&) = delete;

    void SetSize(uint64_t size);
    void SetAccess(Access access);
};
