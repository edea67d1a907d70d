#pragma once

#include "Utility/Record.h"

#include <optional>

// The texts of the invented players in one language, from assets/Server/chats.json. "{0}" is replaced by a name or a number.
struct MateLines {
    struct Answer {
        // Texts that contain one of the lower-case words in `to` are answered with one of `lines`, or
        // with a greeting if there are none.
        std::vector<std::string> to, lines;
        RECORD(Answer, to, lines)
    };
    std::vector<std::string> greetings, arrivals, welcomes, thanks, wins, smallTalk;
    std::vector<Answer> answers;
    std::vector<std::string> anyQuestion, anyAnswer;  // answers to questions and to other texts, if no entry of `answers` fits
    RECORD(MateLines, greetings, arrivals, welcomes, thanks, wins, smallTalk, answers, anyQuestion, anyAnswer)

    static const MateLines& In(const std::string& language);
    // Returns the language that has an answer to this text, or nothing. Tries the language `first` before the others.
    static std::optional<std::string> FindLanguageWithAnswer(const std::string& first, std::string_view text);

    const std::vector<std::string>* FindAnswer(std::string_view text) const;
};
