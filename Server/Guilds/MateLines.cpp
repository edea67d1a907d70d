#include "Server/Guilds/MateLines.h"

#include "Utility/Files/FileUtils.h"
#include "Utility/Json.h"
#include "Utility/RecordTypes.h"
#include "Utility/Resources.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>

namespace {
const std::map<std::string, MateLines>& AllLines() {
    static const auto lines = [] {
        auto text = FileUtils::ReadFromFile(Resources::Folder() + "/Server", "chats.json").value_or("{}");
        auto byLanguage = FromJson<std::map<std::string, MateLines>>(text, {.refuseUnknown = true});
        if (!byLanguage.contains("en"))
            throw JsonError("\"en\" is missing, which is also used for languages without lines");
        return byLanguage;
    }();
    return lines;
}

// Returns whether the text contains these words. Words that begin with a Latin letter must stand alone. Punctuation marks, and words of
// languages without spaces, are found anywhere.
bool Contains(std::string_view text, std::string_view words) {
    auto isLetter = [](char letter) {
        return (letter & 0x80) != 0 || (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z');
    };
    bool mustStandAlone = words.front() >= 'a' && words.front() <= 'z';
    for (auto start = text.find(words); start != text.npos; start = text.find(words, start + 1)) {
        if (!mustStandAlone)
            return true;

        auto before = text.substr(0, start);
        auto end = start + words.size();
        bool isStartOfWord = before.empty() || !isLetter(before.back()) || before.ends_with("¡") || before.ends_with("¿");
        bool isEndOfWord = end == text.size() || !isLetter(text[end]);
        if (isStartOfWord && isEndOfWord)
            return true;
    }
    return false;
}
}  // namespace

const MateLines& MateLines::In(const std::string& language) {
    auto found = AllLines().find(language);
    return found != AllLines().end() ? found->second : AllLines().at("en");
}

// Returns the possible answers to a player's text, by the first entry with words that the text contains. Returns null if there is no such
// entry.
const std::vector<std::string>* MateLines::FindAnswer(std::string_view text) const {
    auto lower = ToLowerCase(text);
    for (auto& answer : answers)
        if (std::any_of(answer.to.begin(), answer.to.end(), [&](auto& words) { return Contains(lower, words); }))
            return answer.lines.empty() ? &greetings : &answer.lines;
    return nullptr;
}

std::optional<std::string> MateLines::FindLanguageWithAnswer(const std::string& first, std::string_view text) {
    // English comes before all others, because their lists contain English words, too.
    for (auto& language : {first, std::string("en")})
        if (In(language).FindAnswer(text))
            return language;
    for (auto& [language, lines] : AllLines())
        if (lines.FindAnswer(text))
            return language;
    return std::nullopt;
}
