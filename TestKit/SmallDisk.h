#pragma once

#include <cstdint>
#include <string>

// A small disk in the place of one folder: whatever is written below it beyond its size fails as on a full disk. The rest of
// the machine, a server in the same program for instance, notices nothing. Needs no rights, and none keep it off. One at a
// time.
//
//     SmallDisk disk(FileUtils::DataFolder());  // full from now on
//     …
//     disk.SetSize(1 << 20);                    // somebody has tidied up
class SmallDisk {
public:
    enum class Access : uint8_t { ReadWrite, ReadOnly, None };

    explicit SmallDisk(std::string folder, uint64_t size = 0, Access access = Access::ReadWrite);
    ~SmallDisk();
    SmallDisk(const SmallDisk&) = delete;

    void SetSize(uint64_t size);
    void SetAccess(Access access);
};
