#pragma once

#include "Utility/Log.h"
#include "Utility/Text/ScriptLine.h"

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

// The commands of a script language: maps the first word of a line to the function that runs it
// on a Subject. The files that implement the commands register them with Register().
template <class Subject>
class ScriptWord {
public:
    using Meaning = void (*)(Subject& subject, ScriptLine& line);  // throws if it fails

    static bool Register(std::string_view name, Meaning meaning) {
        if (!All().emplace(name, meaning).second)
            throw std::logic_error(Compose("two words are called \"", name, "\""));
        return true;
    }

    static Meaning Find(std::string_view name) {  // if the name is unknown, throws an exception that lists all known words
        auto found = All().find(name);
        if (found != All().end())
            return found->second;
        std::string known;
        for (auto& word : All())
            known += Compose(" ", word.first);
        throw std::runtime_error(Compose("unknown word \"", name, "\"; there are", known));
    }

private:
    static std::map<std::string_view, Meaning>& All() {
        static auto& words = *new std::map<std::string_view, Meaning>;
        return words;
    }
};
