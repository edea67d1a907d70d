#pragma once

#include <string>
#include <string_view>

// Reads the arguments after the first word of a script line, one by one. Each function throws if the argument is missing or has the
// wrong form. `what` names the expected argument in the message of the exception.
class ScriptLine {
public:
    explicit ScriptLine(std::string_view text) : _rest(text) {}

    bool IsOver() const { return _rest.find_first_not_of(Blanks) == std::string_view::npos; }
    std::string Word(std::string_view what);
    float Number(std::string_view what);
    float Number(std::string_view what, float otherwise) { return IsOver() ? otherwise : Number(what); }
    int Integer(std::string_view what);
    std::string Rest(std::string_view what);
    void End() const;  // throws if there are more arguments

private:
    static constexpr std::string_view Blanks = " \t\r";

    std::string_view _rest;
};
