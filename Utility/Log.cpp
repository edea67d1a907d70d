/*
 * Prints log lines whose level is high enough, and hands lines of any level to the listener. Both
 * settings are atomic, so threads may change them while others log. The overloads at the end
 * append the parts for Compose().
 */
#include "Utility/Log.h"

#include "Utility/Text/StringExtensions.h"

#include <atomic>
#include <charconv>
#include <cstdio>
#include <mutex>

namespace {
std::atomic<LogListener> listener = nullptr;
std::atomic<LogLevel> printedLevel = LogLevel::Info;
std::mutex printing;

template <class T>
void AppendNumber(std::string& text, T number) {
    // Enough for any double, whose shortest form has at most 24 characters.
    char buffer[40];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, number).ptr;
    text.append(buffer, end);
}
}  // namespace

void Log(LogLevel level, std::string_view text) {
    constexpr size_t LongestLine = 4000;
    if (text.size() > LongestLine) {
        Log(level, Excerpt(text, LongestLine - 100));  // leaves room for the note that Excerpt() appends
        return;
    }

    if (level >= printedLevel) {
        const char* prefixes[] = {"", "warning: ", "error: "};
        std::lock_guard lock(printing);
        std::fprintf(stderr, "%s%.*s\n", prefixes[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
    }
    // Loaded once, so it can't become null between test and call. The lock is released by now, so
    // a listener may run on several threads at once.
    if (auto listen = listener.load())
        listen(level, text);
}

void SetLogListener(LogListener newListener) { listener = newListener; }

void SetPrintedLogLevel(LogLevel level) { printedLevel = level; }

namespace detail {
void AppendText(std::string& text, std::string_view part) { text += part; }
void AppendText(std::string& text, long long number) { AppendNumber(text, number); }
void AppendText(std::string& text, unsigned long long number) { AppendNumber(text, number); }
void AppendText(std::string& text, double number) { AppendNumber(text, number); }
}  // namespace detail
