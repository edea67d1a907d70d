#pragma once

#include "Utility/Record.h"

// Text that a player has written. Reading it from JSON removes control characters, including those that change the reading direction,
// replaces line breaks by spaces, and cuts off everything after the maximum number of letters.
//
//     PlayersText<24> name;
//
// An input field takes its limit from PlayersText<24>::MaxLetters. The server refuses a text if `wasCleaned` is true.
template <int Letters>
struct PlayersText : std::string {
    static constexpr int MaxLetters = Letters;
    bool wasCleaned = false;

    PlayersText() = default;
    PlayersText(std::string text) : std::string(std::move(text)) {}
    PlayersText(std::string_view text) : std::string(text) {}
    PlayersText(const char* text) : std::string(text) {}
};

std::string CleanPlayersText(std::string_view text, int maxLetters);

namespace detail {
bool ReadPlayersText(const Json& from, std::string& text, int maxLetters);  // returns whether the text had to be cleaned
void WritePlayersText(std::string& out, const std::string& text);
}  // namespace detail

template <int Letters>
struct ValueTypeOf<PlayersText<Letters>> {
    using Text = PlayersText<Letters>;
    static constexpr ValueType::CustomOperations operations = {
        [](const Json& from, void* value) {
            auto& text = *static_cast<Text*>(value);
            text.wasCleaned = detail::ReadPlayersText(from, text, Letters);
        },
        [](std::string& out, const void* value) { detail::WritePlayersText(out, *static_cast<const Text*>(value)); },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::Custom, .custom = &operations};
};
