#pragma once

#include "Utility/Record.h"

// What players write is only text. Read from data, whoever sent them, it loses control characters, line breaks and whatever
// turns the direction of reading, and everything behind the last letter that it may have.
//
//     PlayersText<24> name;
//
// An input takes its limit from here (PlayersText<24>::MostLetters). A server refuses what `wasCleaned`.
template <int Letters>
struct PlayersText : std::string {
    static constexpr int MostLetters = Letters;
    bool wasCleaned = false;

    PlayersText() = default;
    PlayersText(std::string text) : std::string(std::move(text)) {}
    PlayersText(std::string_view text) : std::string(text) {}
    PlayersText(const char* text) : std::string(text) {}
};

std::string CleanPlayersText(std::string_view text, int mostLetters);

namespace detail {
bool ReadPlayersText(const Json& from, std::string& text, int mostLetters);  // whether it had to be cleaned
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
