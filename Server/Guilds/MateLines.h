#pragma once

#include "Utility/Record.h"

#include <optional>

// What invented players say in one language: assets/Server/chats.json. "{0}" is filled in.
struct MateLines {
    struct Answer {
        std::vector<std::string> to, lines;  // to texts with one of these, in small letters; without lines it's the greetings
        RECORD(Answer, to, lines)
    };
    std::vector<std::string> greetings, arrivals, welcomes, thanks, wins, smallTalk;
    std::vector<Answer> answers;
    std::vector<std::string> anyQuestion, anyAnswer;  // to all else
    RECORD(MateLines, greetings, arrivals, welcomes, thanks, wins, smallTalk, answers, anyQuestion, anyAnswer)

    static const MateLines& In(const std::string& language);
    // The language that has an answer to this, the given one first; nothing when none does.
    static std::optional<std::string> FindLanguage(const std::string& first, std::string_view text);

    const std::vector<std::string>* FindAnswer(std::string_view text) const;
};
