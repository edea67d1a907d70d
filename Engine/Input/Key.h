#pragma once

#include <cstdint>

// The keys that a line of text listens to.
enum class Key : uint8_t { Left, Right, Home, End, Backspace, Delete, Enter, Escape, SelectAll };
