#include "Utility/Text/StringExtensions.h"

#include <charconv>

std::string StringExtensions::SwapPlaceholders(std::string_view text, const std::vector<std::string>& args) {
    std::string filled;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        bool isDoubled = i + 1 < text.size() && text[i + 1] == c;
        if (c == '{' && !isDoubled) {
            size_t index = 0;
            auto end = std::from_chars(text.data() + i + 1, text.data() + text.size(), index);
            if (end.ec != std::errc() || end.ptr == text.data() + text.size() || *end.ptr != '}' || index >= args.size())
                return std::string(text);
            filled += args[index];
            i = static_cast<size_t>(end.ptr - text.data());
        } else if (c == '}' && !isDoubled) {
            return std::string(text);
        } else {
            filled += c;
            i += (c == '{' || c == '}');
        }
    }
    return filled;
}
