#pragma once

#include <string>
#include <string_view>
#include <type_traits>

enum class LogLevel { Info, Warning, Error };

// Writes one line to the log. Thread-safe.
void Log(LogLevel level, std::string_view text);

inline void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
inline void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
inline void LogError(std::string_view text) { Log(LogLevel::Error, text); }

// Sets a function that receives all log lines, for tests and the on-screen console. Replaces the previous function; null removes it.
using LogListener = void (*)(LogLevel level, std::string_view text);
void SetLogListener(LogListener listener);

// Sets the lowest level that is printed to the standard error output.
void SetPrintedLogLevel(LogLevel level);

namespace detail {
void AppendText(std::string& text, std::string_view part);
void AppendText(std::string& text, long long number);
void AppendText(std::string& text, unsigned long long number);
void AppendText(std::string& text, double number);

template <class T>
void AppendAny(std::string& text, const T& part) {
    if constexpr (std::is_same_v<T, bool>)
        AppendText(text, std::string_view(part ? "true" : "false"));
    else if constexpr (std::is_same_v<T, char>)
        text += part;
    else if constexpr (std::is_enum_v<T>)
        AppendText(text, static_cast<long long>(part));
    else if constexpr (std::is_floating_point_v<T>)
        AppendText(text, static_cast<double>(part));
    else if constexpr (std::is_unsigned_v<T>)
        AppendText(text, static_cast<unsigned long long>(part));
    else if constexpr (std::is_integral_v<T>)
        AppendText(text, static_cast<long long>(part));
    else
        AppendText(text, std::string_view(part));
}
}  // namespace detail

// Joins texts and numbers into one string: Compose("card ", id, " is unknown"). Doesn't depend on the locale.
template <class... Parts>
std::string Compose(const Parts&... parts) {
    std::string text;
    (detail::AppendAny(text, parts), ...);
    return text;
}
