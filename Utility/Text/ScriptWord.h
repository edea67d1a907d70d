#pragma once

#include "Utility/Log.h"
#include "Utility/Text/ScriptLine.h"

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

// The words that the lines of a script may begin with, and what each does to its subject. They enter themselves.
template <class Subject>
class ScriptWord {
public:
    using Meaning = void (*)(Subject& subject, ScriptLine& line);  // throws when it fails

    static bool Enter(std::string_view name, Meaning meaning) {
        if (!All().emplace(name, meaning).second)
            throw std::logic_error(Compose("two words are called \"", name, "\""));
        return true;
    }

    static Meaning Find(std::string_view name) {  // throws, and names those that there are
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
