#pragma once

#include <string>
#include <string_view>
#include <type_traits>

enum class LogLevel { Info, Warning, Error };

// One line of the program's log. Safe from any thread.
void Log(LogLevel level, std::string_view text);

inline void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
inline void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
inline void LogError(std::string_view text) { Log(LogLevel::Error, text); }

// Who else reads the log (tests, the console on screen). One listener at a time; null takes it off.
using LogListener = void (*)(LogLevel level, std::string_view text);
void SetLogListener(LogListener listener);

// Lines of this level and above are printed to the standard error output.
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

// Puts texts and numbers together: Compose("card ", id, " is unknown"). Never depends on the locale.
template <class... Parts>
std::string Compose(const Parts&... parts) {
    std::string text;
    (detail::AppendAny(text, parts), ...);
    return text;
}
