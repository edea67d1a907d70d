#pragma once

#include <string>
#include <string_view>

// What stands behind the word that a line of a script begins with. Each throws for what isn't there or makes no sense, and says what was
// expected.
class ScriptLine {
public:
    explicit ScriptLine(std::string_view text) : _rest(text) {}

    bool IsOver() const { return _rest.find_first_not_of(Blanks) == std::string_view::npos; }
    std::string Word(std::string_view what);
    float Number(std::string_view what);
    float Number(std::string_view what, float otherwise) { return IsOver() ? otherwise : Number(what); }
    int Whole(std::string_view what);
    std::string Rest(std::string_view what);
    void End() const;  // nothing may be left

private:
    static constexpr std::string_view Blanks = " \t\r";

    std::string_view _rest;
};
