#pragma once

#include "Utility/FunctionRef.h"

#include <cstdint>
#include <string_view>

// Why a file couldn't be written, as far as the player can do something about it.
enum class DiskTrouble : uint8_t { None, Full, Refused };

DiskTrouble GuardDisk(std::string_view step, FunctionRef<void()> write);
