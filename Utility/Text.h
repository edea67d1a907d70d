#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Letters A to Z count as a to z; all others must be the same.
bool EqualsAnyCase(std::string_view a, std::string_view b);

void AppendUtf8(std::string& text, uint32_t code);
