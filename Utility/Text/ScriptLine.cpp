#include "Utility/Text/ScriptLine.h"

#include "Utility/Log.h"

#include <charconv>
#include <stdexcept>

std::string ScriptLine::Rest(std::string_view what) {
    if (IsOver())
        throw std::runtime_error(Compose("expected ", what));
    auto rest = _rest.substr(_rest.find_first_not_of(Blanks));
    _rest = {};
    return std::string(rest.substr(0, rest.find_last_not_of(Blanks) + 1));
}

std::string ScriptLine::Word(std::string_view what) {
    if (IsOver())
        throw std::runtime_error(Compose("expected ", what));
    _rest.remove_prefix(_rest.find_first_not_of(Blanks));
    auto word = _rest.substr(0, _rest.find_first_of(Blanks));
    _rest.remove_prefix(word.size());
    return std::string(word);
}

float ScriptLine::Number(std::string_view what) {
    auto word = Word(what);
    float number = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc() || end != word.data() + word.size())
        throw std::runtime_error(Compose("expected ", what, ", not \"", word, "\""));
    return number;
}

int ScriptLine::Integer(std::string_view what) {
    float number = Number(what);
    if (number != static_cast<float>(static_cast<int>(number)))
        throw std::runtime_error(Compose("expected ", what, ", a whole number"));
    return static_cast<int>(number);
}

void ScriptLine::End() const {
    if (!IsOver())
        throw std::runtime_error(Compose("too much:", _rest));
}
