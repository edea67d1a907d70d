/*
 * Reads JSON text into a tree of Json values and writes such a tree back as text. JsonParser goes
 * through the text once with a single position and fills each value in place inside its parent's
 * list; a syntax error leaves through Fail as a JsonError. Write takes the opposite way and
 * recurses through Items(). Booleans, signed and unsigned integers share the field _integer, so
 * _kind must be checked before the field is read, which the As methods do.
 */
#include "Utility/Json.h"

#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <charconv>
#include <cmath>
#include <utility>

// Values above INT64_MAX keep their bits in the signed field and are marked Unsigned; AsUnsigned
// casts them back. Smaller values become Integer, so that the same number has the same kind
// whichever constructor made it.
Json::Json(uint64_t value) : _kind(value > INT64_MAX ? Kind::Unsigned : Kind::Integer), _integer(static_cast<int64_t>(value)) {}

Json Json::Array() {
    Json json;
    json._kind = Kind::Array;
    return json;
}

Json Json::Object() {
    Json json;
    json._kind = Kind::Object;
    return json;
}

namespace {
const char* NameOf(Json::Kind kind) {
    // Indexed by Kind, so the order must match the enum. Integer and Unsigned share one name.
    const char* names[] = {"nothing", "true or false", "a whole number", "a whole number", "a number", "a text", "a list", "an object"};
    return names[static_cast<int>(kind)];
}

[[noreturn]] void ThrowOtherKind(const char* expected, Json::Kind found) {
    throw JsonError(Compose("expected ", expected, ", found ", NameOf(found)));
}
}  // namespace

bool Json::AsBool() const {
    if (_kind != Kind::Bool)
        ThrowOtherKind("true or false", _kind);
    return _integer != 0;
}

int64_t Json::AsInteger() const {
    if (_kind == Kind::Integer)
        return _integer;
    // A Number without a fraction passes: 3.0 gives 3, while 3.5 throws. The limit lies just below
    // 2^63, about 9.22e18, because casting a larger double to int64_t is undefined. NaN and
    // infinity fail these tests too.
    if (_kind == Kind::Number && std::trunc(_number) == _number && std::abs(_number) < 9.2e18)
        return static_cast<int64_t>(_number);
    if (_kind == Kind::Unsigned || _kind == Kind::Number)
        throw JsonError(Compose(ToText(), " is no whole number that fits"));
    ThrowOtherKind("a whole number", _kind);
}

uint64_t Json::AsUnsigned() const {
    if (_kind == Kind::Unsigned)
        return static_cast<uint64_t>(_integer);
    // All other kinds go through AsInteger, so a whole Number such as 3.0 is accepted here too,
    // and a text throws there.
    int64_t value = AsInteger();
    if (value < 0)
        throw JsonError(Compose(value, " is below 0"));
    return static_cast<uint64_t>(value);
}

double Json::AsNumber() const {
    if (_kind == Kind::Number)
        return _number;
    if (_kind == Kind::Integer)
        return static_cast<double>(_integer);
    if (_kind == Kind::Unsigned)
        return static_cast<double>(static_cast<uint64_t>(_integer));
    ThrowOtherKind("a number", _kind);
}

const std::string& Json::AsText() const {
    if (_kind != Kind::Text)
        ThrowOtherKind("a text", _kind);
    return _text;
}

// Compares the names one after the other. The parser keeps both members if a text repeats a name,
// and this returns the first.
const Json* Json::Find(std::string_view name) const {
    if (_kind == Kind::Object)
        for (auto& item : _items)
            if (item._name == name)
                return &item;
    return nullptr;
}

const Json* Json::FindAnyCase(std::string_view name) const {
    // An exact match wins, even if a member that differs only in case stands before it.
    if (auto* exact = Find(name))
        return exact;
    if (_kind == Kind::Object)
        for (auto& item : _items)
            if (EqualsAnyCase(item._name, name))
                return &item;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
    if (auto* found = Find(name))
        return *found;
    throw JsonError(Compose("there is no member \"", name, "\""));
}

// A null value turns into an object, so a default Json can be filled directly. The returned
// reference points into _items and may become invalid when another member is added.
Json& Json::Set(std::string_view name, Json value) {
    if (_kind == Kind::Null)
        _kind = Kind::Object;
    auto* member = const_cast<Json*>(Find(name));
    if (!member)
        member = &_items.emplace_back();
    *member = std::move(value);
    // Must follow the assignment, which has also replaced the member's _name with that of the
    // value.
    member->_name = name;
    return *member;
}

// Appends a text in quotes, with backslashes where JSON needs them.
void AppendJsonText(std::string& out, std::string_view text) {
    out += '"';
    size_t copied = 0;  // everything before this place is in `out`; copies many letters at once
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char letter = text[i];
        // Bytes from 0x80 on pass unchanged, so UTF-8 text stays as it is.
        bool needsEscape = letter < 0x20 || letter == '"' || letter == '\\';
        if (!needsEscape)
            continue;

        out.append(text, copied, i - copied);
        copied = i + 1;
        switch (letter) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
            const char* digits = "0123456789abcdef";
            out += "\\u00";
            out += digits[letter >> 4];
            out += digits[letter & 15];
        }
    }
    out.append(text, copied);
    out += '"';
}

void AppendJsonNumber(std::string& out, double number) {
    // JSON has no way to write infinity or NaN.
    if (!std::isfinite(number)) {
        out += "null";
        return;
    }
    char buffer[32];
    // Without a format, to_chars writes the shortest text that is read back as the same double.
    // That takes at most 24 characters, so the buffer can't be too small. 3.0 is written as 3 and
    // therefore comes back as an Integer.
    auto end = std::to_chars(buffer, buffer + sizeof buffer, number).ptr;
    out.append(buffer, end);
}

namespace {
void NewLine(std::string& out, int indent) {
    out += '\n';
    out.append(indent * 2, ' ');
}

void Write(std::string& out, const Json& json, bool indented, int indent) {
    using Kind = Json::Kind;
    switch (json.GetKind()) {
    case Kind::Null: out += "null"; return;
    case Kind::Bool: out += json.AsBool() ? "true" : "false"; return;
    case Kind::Integer: out += Compose(json.AsInteger()); return;
    case Kind::Unsigned: out += Compose(json.AsUnsigned()); return;
    case Kind::Number: AppendJsonNumber(out, json.AsNumber()); return;
    case Kind::Text: AppendJsonText(out, json.AsText()); return;
    default: break;  // an array or an object
    }

    bool isObject = json.IsObject();
    out += isObject ? '{' : '[';
    bool isFirst = true;
    for (auto& item : json.Items()) {
        if (!isFirst)
            out += ',';
        isFirst = false;
        if (indented)
            NewLine(out, indent + 1);
        if (isObject) {
            AppendJsonText(out, item.Name());
            out += indented ? ": " : ":";
        }
        Write(out, item, indented, indent + 1);
    }
    // An empty list or object gets no line break and stays [] or {}.
    if (indented && !json.Items().empty())
        NewLine(out, indent);
    out += isObject ? '}' : ']';
}
}  // namespace

std::string Json::ToText(bool indented) const {
    std::string out;
    Write(out, *this, indented, 0);
    return out;
}

// Parses one text by recursion. Each method for a value starts with _at on the value's first
// character and leaves it just behind the last one. The text is only viewed, so it must outlive
// the parser.
class JsonParser {
public:
    JsonParser(std::string_view text, int depth, size_t maxValues) : _text(text), _levelsLeft(depth), _valuesLeft(maxValues) {}

    Json ParseWhole() {
        if (_text.starts_with("\xEF\xBB\xBF"))  // a byte order mark
            _at = 3;
        Json json;
        ParseValue(json);
        SkipSpace();
        if (_at != _text.size())
            Fail("something follows the end");
        return json;
    }

private:
    // Throws an error that says where the parser is.
    [[noreturn]] void Fail(std::string_view what) const {
        // Lines are counted only when an error occurs, so that normal parsing needn't keep track
        // of them. The column counts bytes, starting from 1.
        int line = 1;
        size_t lineStart = 0;
        for (size_t i = 0; i < _at && i < _text.size(); ++i)
            if (_text[i] == '\n') {
                ++line;
                lineStart = i + 1;
            }
        throw JsonError(Compose("line ", line, ", column ", _at - lineStart + 1, ": ", what));
    }

    // Moves on to the next character that is neither a space nor part of a comment (// until the end of the line).
    void SkipSpace() {
        while (_at < _text.size()) {
            char letter = _text[_at];
            if (letter == ' ' || letter == '\n' || letter == '\r' || letter == '\t')
                ++_at;
            else if (letter == '/' && _text.substr(_at, 2) == "//")
                while (_at < _text.size() && _text[_at] != '\n')
                    ++_at;
            else
                return;
        }
    }

    // Returns the next character that is neither space nor comment. Doesn't consume it.
    char Next() {
        SkipSpace();
        if (_at >= _text.size())
            Fail("the text ends too early");
        return _text[_at];
    }

    // Skips space and comments first, and fails at the end of the text, because Next does.
    bool Consume(char letter) {
        if (Next() != letter)
            return false;
        ++_at;
        return true;
    }

    // Fills a value that is still new. Writing into it, rather than assigning a whole Json, keeps
    // the member name that ParseItem has already stored in it.
    void ParseValue(Json& json) {
        switch (Next()) {
        case '{': ParseItems(json, Json::Kind::Object, '}'); break;
        case '[': ParseItems(json, Json::Kind::Array, ']'); break;
        case '"':
            json._kind = Json::Kind::Text;
            ParseText(json._text);
            break;
        case 't': ParseWord(json, "true", Json(true)); break;
        case 'f': ParseWord(json, "false", Json(false)); break;
        case 'n': ParseWord(json, "null", Json()); break;
        default: ParseNumber(json); break;
        }
    }

    void ParseWord(Json& json, std::string_view word, const Json& value) {
        // Letters after the word aren't checked here: in "truex" the x remains, and the caller
        // fails because it expects a comma, a bracket or the end.
        if (_text.substr(_at, word.size()) != word)
            Fail("unknown word");
        _at += word.size();
        json._kind = value._kind;
        json._integer = value._integer;
    }

    // Reads the entries of a list or an object. Throws if too many are inside each other, because each level needs memory on the stack.
    void ParseItems(Json& json, Json::Kind kind, char end) {
        // Counts the open levels, not all lists: the level is given back at the end. With a depth
        // of 1, [1] is read and [[1]] fails.
        --_levelsLeft;
        if (_levelsLeft < 0)
            Fail("nested too deeply");

        ++_at;  // the opening bracket
        json._kind = kind;
        // Only here may the closing bracket come without an entry. After a comma ParseItem needs
        // another entry, so [1,] fails.
        bool isEmpty = Consume(end);
        if (!isEmpty) {
            do {
                ParseItem(json._items, kind);
            } while (Consume(','));
            if (!Consume(end))
                Fail(Compose("expected , or ", end));
        }
        ++_levelsLeft;
    }

    void ParseItem(std::vector<Json>& items, Json::Kind kind) {
        // The limit is shared by the whole text, not set for each list. The outermost value
        // doesn't count.
        if (_valuesLeft == 0)
            Fail("too many values");
        --_valuesLeft;

        // The reference stays valid during the recursion, because nested values are added to the
        // item's own list and not to this one.
        auto& item = items.emplace_back();
        if (kind == Json::Kind::Object) {
            if (Next() != '"')
                Fail("expected a member's name");
            ParseText(item._name);
            if (!Consume(':'))
                Fail("expected a colon");
        }
        ParseValue(item);
    }

    uint32_t ParseHex() {
        uint32_t code = 0;
        auto digits = _text.substr(_at, 4);
        auto result = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        // from_chars stops at the first character that is no hexadecimal digit, so the end pointer
        // shows whether all four were read. Near the end of the text there may be fewer than four.
        if (digits.size() < 4 || result.ptr != digits.data() + 4)
            Fail("expected four hexadecimal digits");
        _at += 4;
        return code;
    }

    void ParseText(std::string& text) {
        ++_at;  // the opening quote
        while (true) {
            // Finds the longest run without a quote, backslash or control character, and appends
            // it in one step.
            size_t end = _at;
            while (end < _text.size() && _text[end] != '"' && _text[end] != '\\' && static_cast<unsigned char>(_text[end]) >= 0x20)
                ++end;
            text.append(_text, _at, end - _at);
            _at = end;
            if (_at >= _text.size())
                Fail("a text has no end");

            char letter = _text[_at++];
            if (letter == '"')
                return;
            if (letter != '\\')
                Fail("a control character in a text");
            if (_at >= _text.size())
                Fail("a text has no end");
            ParseEscape(text);
        }
    }

    // Reads what follows a backslash in a text, and appends the character that it stands for.
    void ParseEscape(std::string& text) {
        switch (_text[_at++]) {
        case '"': text += '"'; return;
        case '\\': text += '\\'; return;
        case '/': text += '/'; return;
        case 'b': text += '\b'; return;
        case 'f': text += '\f'; return;
        case 'n': text += '\n'; return;
        case 'r': text += '\r'; return;
        case 't': text += '\t'; return;
        case 'u': break;
        default: Fail("unknown escape");
        }

        // Characters beyond 0xFFFF are written as two codes in a row, a high and a low surrogate.
        constexpr uint32_t ReplacementCharacter = 0xFFFD;
        uint32_t code = ParseHex();
        bool isHighSurrogate = code >= 0xD800 && code < 0xDC00;
        bool isLowSurrogate = code >= 0xDC00 && code < 0xE000;
        if (isHighSurrogate && _text.substr(_at, 2) == "\\u") {
            _at += 2;
            uint32_t low = ParseHex();
            bool isPair = low >= 0xDC00 && low < 0xE000;
            code = isPair ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : ReplacementCharacter;
        } else if (isHighSurrogate || isLowSurrogate) {
            code = ReplacementCharacter;
        }
        AppendUtf8(text, code);
    }

    void ParseNumber(Json& json) {
        size_t end = _at;
        // Takes all characters that can occur in a number, in any order. The conversions below
        // must then use up all of them, so 1-2 is refused as not a number.
        while (end < _text.size() && std::string_view("+-0123456789.eE").find(_text[end]) != std::string_view::npos)
            ++end;
        auto digits = _text.substr(_at, end - _at);
        if (digits.empty())
            Fail("unexpected character");

        bool isInteger = digits.find_first_of(".eE") == std::string_view::npos;
        // An integer that needs more than 64 bits is read as a double instead, which may lose its
        // last digits.
        if (!isInteger || !ParseInteger(json, digits))
            ParseDouble(json, digits);
        _at = end;
    }

    // Returns false if the number doesn't fit into 64 bits.
    static bool ParseInteger(Json& json, std::string_view digits) {
        const char* last = digits.data() + digits.size();
        int64_t integer = 0;
        auto result = std::from_chars(digits.data(), last, integer);
        if (result.ptr == last && result.ec == std::errc()) {
            json._kind = Json::Kind::Integer;
            json._integer = integer;
            return true;
        }

        // Second try for values from 2^63 to 2^64 - 1. from_chars takes no minus sign for an
        // unsigned type, so a number below -2^63 fails here as well and becomes a double.
        uint64_t largeInteger = 0;
        result = std::from_chars(digits.data(), last, largeInteger);
        if (result.ptr == last && result.ec == std::errc()) {
            json._kind = Json::Kind::Unsigned;
            json._integer = static_cast<int64_t>(largeInteger);
            return true;
        }
        return false;
    }

    void ParseDouble(Json& json, std::string_view digits) {
        const char* last = digits.data() + digits.size();
        double number = 0;
        auto result = std::from_chars(digits.data(), last, number);
        if (result.ptr != last || result.ec == std::errc::invalid_argument)
            Fail("not a number");

        bool isOutOfRange = result.ec == std::errc::result_out_of_range;
        // from_chars reports too large and too small with the same error, and `number` keeps its
        // 0. The sign of the exponent tells them apart: 1e-400 is read as 0, 1e400 fails.
        bool hasNegativeExponent = digits.find("e-") != std::string_view::npos || digits.find("E-") != std::string_view::npos;
        if (isOutOfRange && !hasNegativeExponent)  // a number that is too small counts as 0
            Fail("a number too large");
        json._kind = Json::Kind::Number;
        json._number = number == 0 ? 0 : number;  // never -0.0: it is written as -0, which is read as the integer 0
    }

    std::string_view _text;
    size_t _at = 0;
    int _levelsLeft;
    size_t _valuesLeft;
};

Json Json::Parse(std::string_view text, int depth, size_t maxValues) { return JsonParser(text, depth, maxValues).ParseWhole(); }
