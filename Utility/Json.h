#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// One value of a JSON text. Integers keep all 64 bits, and objects keep the order of their members. Records are read from
// JSON automatically (see Record.h), so use this class only for data without a fixed structure.
class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Integer, Unsigned, Number, Text, Array, Object };  // Unsigned: integers from 2^63

    Json() = default;
    Json(bool value) : _kind(Kind::Bool), _integer(value) {}
    Json(int value) : Json(static_cast<int64_t>(value)) {}
    Json(int64_t value) : _kind(Kind::Integer), _integer(value) {}
    Json(uint64_t value);
    Json(double value) : _kind(Kind::Number), _number(value) {}
    Json(std::string value) : _kind(Kind::Text), _text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json Array();
    static Json Object();

    // Parses a text, in which // comments are allowed. Throws JsonError with the line and column. Also
    // refuses a text that is nested deeper than `depth` or has more than `maxValues` values. Each value takes
    // about a hundred bytes, so a small compressed download could otherwise fill the memory.
    static constexpr size_t MaxValues = 1'000'000;
    static Json Parse(std::string_view text, int depth = 128, size_t maxValues = MaxValues);

    Kind GetKind() const { return _kind; }
    bool IsNull() const { return _kind == Kind::Null; }
    bool IsText() const { return _kind == Kind::Text; }
    bool IsNumber() const { return _kind >= Kind::Integer && _kind <= Kind::Number; }
    bool IsArray() const { return _kind == Kind::Array; }
    bool IsObject() const { return _kind == Kind::Object; }

    // Each of these functions throws JsonError if the value has another type or doesn't fit.
    bool AsBool() const;
    int64_t AsInteger() const;
    uint64_t AsUnsigned() const;
    double AsNumber() const;
    const std::string& AsText() const;

    // Returns the entries of an array or the members of an object (Name() is a member's name). Empty for all other types.
    const std::vector<Json>& Items() const { return _items; }
    std::vector<Json>& Items() { return _items; }
    const std::string& Name() const { return _name; }

    const Json* Find(std::string_view name) const;
    const Json* FindAnyCase(std::string_view name) const;
    const Json& operator[](std::string_view name) const;  // throws JsonError if there is no such member

    // Replaces or adds the member, and returns it.
    Json& Set(std::string_view name, Json value);
    void Add(Json value) { _items.push_back(std::move(value)); }

    std::string ToText(bool indented = false) const;

private:
    friend class JsonParser;

    Kind _kind = Kind::Null;
    union {
        int64_t _integer = 0;
        double _number;
    };
    std::string _text;
    std::string _name;
    std::vector<Json> _items;
};

// Append a JSON string or number to a text, without creating a Json value first.
void AppendJsonText(std::string& out, std::string_view text);
void AppendJsonNumber(std::string& out, double number);
