#pragma once

#include "Utility/FunctionRef.h"

#include <cstdint>
#include <string_view>

// What keeps a file from the disk, as far as a player can do something about it.
enum class DiskTrouble : uint8_t { None, Full, Refused };

// Runs a step that writes. Its failure is reported as by Guard, and comes back as what to tell the player.
DiskTrouble GuardDisk(std::string_view step, FunctionRef<void()> write);
