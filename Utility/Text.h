#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Letters A to Z count as a to z; all others must be the same.
bool EqualsAnyCase(std::string_view a, std::string_view b);
std::string ToLowerCase(std::string_view text);  // of these letters only

// The beginning of a text that may be endless, and how much more there was.
std::string Excerpt(std::string_view text, size_t mostBytes);

void AppendUtf8(std::string& text, uint32_t code);
