/*
 * Lays out JSON for human readers: Print first writes a list or an object in one line, and if that
 * doesn't fit, again with each entry on its own line. Nested values make the same choice for
 * themselves.
 */
#include "Utility/JsonPage.h"

static void Print(std::string& out, const Json& json, size_t indent = 0, size_t taken = 0) {
    constexpr size_t Width = 140;
    if (!json.IsArray() && !json.IsObject()) {
        out += json.ToText();
        return;
    }
    char open = json.IsArray() ? '[' : '{', close = json.IsArray() ? ']' : '}';
    auto print = [&](bool inOneLine) {
        std::string text(1, open);
        std::string_view edge = json.IsObject() && !json.Items().empty() ? " " : "";
        for (auto& item : json.Items()) {
            if (&item != &json.Items().front())
                text += inOneLine ? ", " : ",";
            else if (inOneLine)
                text += edge;
            if (!inOneLine)
                text.append(1, '\n').append(indent + 2, ' ');
            size_t start = text.size();
            if (json.IsObject()) {
                AppendJsonText(text, item.Name());
                text += ": ";
            }
            // The last argument is the room already used on the line: with indent 0, the name "a"
            // and its colon take 5, plus 2 spaces, so 7.
            Print(text, item, indent + 2, inOneLine ? 0 : text.size() - start + indent + 2);
        }
        if (inOneLine)
            text += edge;
        else
            text.append(1, '\n').append(indent, ' ');
        return text + close;
    };
    auto line = print(true);
    // A line break means that something inside didn't fit. The outermost value has indent 0 and is
    // spread out unless empty.
    bool fits = taken + line.size() < Width && line.find('\n') == std::string::npos && indent > 0;
    out += fits || json.Items().empty() ? line : print(false);
}

std::string ToPage(const Json& json) {
    std::string text;
    Print(text, json);
    return text + "\n";
}
