#include "Utility/Record.h"

#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/RecordTypes.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

using Shape = ValueType::Shape;

namespace {
constexpr std::string_view Unknown = "*";  // see RecordTable::members

// Splits the text of macro arguments such as "a, b, c" into names.
template <class Visit>
void ForEachName(std::string_view names, Visit visit) {
    size_t index = 0;
    while (!names.empty()) {
        size_t end = std::min(names.find(','), names.size());
        auto name = names.substr(0, end);
        while (!name.empty() && (name.front() == ' ' || name.front() == '\n'))
            name.remove_prefix(1);
        while (!name.empty() && (name.back() == ' ' || name.back() == '\n'))
            name.remove_suffix(1);
        visit(index++, name);
        names.remove_prefix(std::min(end + 1, names.size()));
    }
}

const char* AddressOfMember(const void* record, const RecordMember& member) { return static_cast<const char*>(record) + member.offset; }
char* AddressOfMember(void* record, const RecordMember& member) { return static_cast<char*>(record) + member.offset; }

// Reads an integer or an enumeration value of 1, 2, 4 or 8 bytes from memory.
int64_t ReadStored(const void* value, const ValueType& type) {
    switch (type.size) {
    case 1: return type.isSigned ? int64_t{*static_cast<const int8_t*>(value)} : int64_t{*static_cast<const uint8_t*>(value)};
    case 2: return type.isSigned ? int64_t{*static_cast<const int16_t*>(value)} : int64_t{*static_cast<const uint16_t*>(value)};
    case 4: return type.isSigned ? int64_t{*static_cast<const int32_t*>(value)} : int64_t{*static_cast<const uint32_t*>(value)};
    default: return *static_cast<const int64_t*>(value);
    }
}

void Store(void* value, const ValueType& type, int64_t number) {
    switch (type.size) {
    case 1: *static_cast<int8_t*>(value) = static_cast<int8_t>(number); break;
    case 2: *static_cast<int16_t*>(value) = static_cast<int16_t>(number); break;
    case 4: *static_cast<int32_t*>(value) = static_cast<int32_t>(number); break;
    default: *static_cast<int64_t*>(value) = number;
    }
}
}  // namespace

namespace detail {
void NameMembers(RecordTable& table, std::string_view names, const RecordTable* base) {
    ForEachName(names, [&](size_t index, std::string_view name) { table.members[index].name = name; });
    if (base)
        table.members.insert(table.members.begin(), base->members.begin(), base->members.end());
}

// Reads the names and numbers from the macro arguments of an ENUM, such as "Coins = 1, Wildcard = 2".
EnumNames ReadEnumNames(std::string_view list) {
    EnumNames names;
    int64_t next = 0;
    ForEachName(list, [&](size_t, std::string_view name) {
        if (size_t equals = name.find(" = "); equals != name.npos) {
            auto number = name.substr(equals + 3);
            if (std::from_chars(number.data(), number.data() + number.size(), next).ptr != number.data() + number.size())
                throw std::logic_error(Compose("a value with a name is a plain number, not ", number));
            name = name.substr(0, equals);
            names.hasWrittenNumbers = true;
        }

        auto sameNumber = FindEnumName(names, next);
        if (!sameNumber.empty())  // for example because two developers have added a value at the same time
            throw std::logic_error(Compose(sameNumber, " and ", name, " have the same number, ", next));
        names.push_back({next++, name});
    });
    return names;
}

std::string_view FindEnumName(const EnumNames& names, int64_t value) {
    auto found = std::ranges::find(names, value, &EnumName::value);
    return found != names.end() ? found->name : std::string_view();
}
}  // namespace detail

// ---- Writing

namespace {
void AppendInteger(std::string& out, int64_t number) {
    char buffer[24];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

void AppendFloat(std::string& out, const void* value, const ValueType& type) {
    if (type.size == sizeof(double))
        return AppendJsonNumber(out, *static_cast<const double*>(value));
    float number = *static_cast<const float*>(value);
    if (!std::isfinite(number)) {
        out += "null";
        return;
    }
    char buffer[24];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}

// Writes the brackets, commas and line breaks of a JSON array or object.
class Entries {
public:
    Entries(std::string& out, char open, const JsonWriting& how, int indent) : _out(out), _options(how), _indent(indent) { _out += open; }
    void Next() {
        if (_hasEntries)
            _out += ',';
        _hasEntries = true;
        if (_options.indented)
            NewLine(_indent + 1);
    }
    void Next(std::string_view name) {
        Next();
        AppendJsonText(_out, name);
        _out += _options.indented ? ": " : ":";
    }
    void End(char close) {
        if (_options.indented && _hasEntries)
            NewLine(_indent);
        _out += close;
    }

private:
    void NewLine(int indent) {
        _out += '\n';
        _out.append(indent * 2, ' ');
    }

    std::string& _out;
    const JsonWriting& _options;
    int _indent;
    bool _hasEntries = false;
};

bool IsMissing(const void* value, const ValueType& type) {
    return type.shape == Shape::Maybe ? !type.maybe->find(value) : type.shape == Shape::Json && static_cast<const Json*>(value)->IsNull();
}

// Returns true for 0, false, empty and missing values, and for a record with only such members.
bool IsZero(const void* value, const ValueType& type) {
    switch (type.shape) {
    case Shape::Bool: return !*static_cast<const bool*>(value);
    case Shape::Integer: return ReadStored(value, type) == 0;
    case Shape::Number:
        return type.size == sizeof(double) ? *static_cast<const double*>(value) == 0 : *static_cast<const float*>(value) == 0;
    case Shape::Text: return static_cast<const std::string*>(value)->empty();
    case Shape::Record: {
        auto& members = type.record().members;
        return std::all_of(members.begin(), members.end(),
                           [&](auto& member) { return IsZero(AddressOfMember(value, member), *member.type); });
    }
    case Shape::List: return type.list->size(value) == 0;
    case Shape::Map: return type.map->size(value) == 0;
    case Shape::Maybe:
    case Shape::Json: return IsMissing(value, type);
    case Shape::Custom: return false;  // a type with its own text form, such as a colour, has no zero
    }
    return false;
}

// Returns whether a member needn't be written, because the reader gets the same value without it.
bool MayBeOmitted(const void* value, const void* usual, const ValueType& type, const JsonWriting& how) {
    return (how.omitDefaults && EqualValues(value, usual, type)) || (how.omitZeros && IsZero(value, type) && IsZero(usual, type)) ||
           (how.omitNull && !how.omitDefaults && IsMissing(value, type));
}

// `defaults` is a new record to compare with. If the written record is a member of another record, `defaults`
// is the same member of a new outer record, whose values may differ from those of a new inner record. kindMember is the member that says
// which kind of record this is (see RecordKinds), if there are several. It is always written.
void WriteRecord(std::string& out, const void* value, const RecordTable& table, const void* defaults, const JsonWriting& how, int indent,
                 std::string_view kindMember = {}) {
    Entries entries(out, '{', how, indent);
    for (auto& member : table.members) {
        auto *held = AddressOfMember(value, member), *usual = AddressOfMember(defaults, member);
        if (member.name != kindMember && MayBeOmitted(held, usual, *member.type, how))
            continue;
        if (member.name == Unknown) {  // contains what ReadRecord() didn't know: write these items as they were
            for (auto& item : reinterpret_cast<const Json*>(held)->Items()) {
                entries.Next(item.Name());
                out += item.ToText();
            }
            continue;
        }
        entries.Next(member.name);
        if (member.type->shape == Shape::Record)
            WriteRecord(out, held, member.type->record(), usual, how, indent + 1);
        else
            WriteValue(out, held, *member.type, how, indent + 1);
    }
    entries.End('}');
}

void WriteRecord(std::string& out, const void* value, const RecordTable& table, const JsonWriting& how, int indent,
                 std::string_view kindMember = {}) {
    WriteRecord(out, value, table, table.defaults, how, indent, kindMember);
}
}  // namespace

// Appends a value as JSON, as its type describes it.
void WriteValue(std::string& out, const void* value, const ValueType& type, const JsonWriting& how, int indent) {
    switch (type.shape) {
    case Shape::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
    case Shape::Integer: {
        int64_t number = ReadStored(value, type);
        std::string_view name = how.enumNames && type.names ? detail::FindEnumName(type.names(), number) : std::string_view();
        if (!name.empty())
            AppendJsonText(out, name);
        else if (!type.isSigned && number < 0)
            out += Compose(static_cast<uint64_t>(number));
        else
            AppendInteger(out, number);
        break;
    }
    case Shape::Number: AppendFloat(out, value, type); break;
    case Shape::Text: AppendJsonText(out, *static_cast<const std::string*>(value)); break;
    case Shape::Record: WriteRecord(out, value, type.record(), how, indent); break;
    case Shape::List: {
        Entries entries(out, '[', how, indent);
        auto* list = const_cast<void*>(value);
        for (size_t i = 0, size = type.list->size(value); i < size; ++i) {
            entries.Next();
            WriteValue(out, type.list->at(list, i), *type.list->item(), how, indent + 1);
        }
        entries.End(']');
        break;
    }
    case Shape::Map: {
        Entries entries(out, '{', how, indent);
        type.map->forEach(value, [&](std::string_view key, const void* held) {
            entries.Next(key);
            WriteValue(out, held, *type.map->item(), how, indent + 1);
        });
        entries.End('}');
        break;
    }
    case Shape::Maybe: {
        auto* held = type.maybe->find(value);
        if (!held)
            out += "null";
        else if (type.maybe->kindMember)  // a pointer to one of several kinds of records: the reader needs this member to choose the kind
            WriteRecord(out, held, type.maybe->item(held)->record(), how, indent, type.maybe->kindMember());
        else
            WriteValue(out, held, *type.maybe->item(held), how, indent);
        break;
    }
    case Shape::Json: out += static_cast<const Json*>(value)->ToText(); break;
    case Shape::Custom: type.custom->write(out, value); break;
    }
}

// ---- Comparing

// Returns whether two values of the same type are equal, with everything that they contain.
bool EqualValues(const void* a, const void* b, const ValueType& type) {
    switch (type.shape) {
    case Shape::Bool: return *static_cast<const bool*>(a) == *static_cast<const bool*>(b);
    case Shape::Integer: return ReadStored(a, type) == ReadStored(b, type);
    case Shape::Number: return std::memcmp(a, b, type.size) == 0;  // unlike ==, 0 and -0 differ, and NaN equals itself
    case Shape::Text: return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    case Shape::Record:
        for (auto& member : type.record().members)
            if (!EqualValues(AddressOfMember(a, member), AddressOfMember(b, member), *member.type))
                return false;
        return true;
    case Shape::List: {
        size_t size = type.list->size(a);
        if (size != type.list->size(b))
            return false;
        for (size_t i = 0; i < size; ++i)
            if (!EqualValues(type.list->at(const_cast<void*>(a), i), type.list->at(const_cast<void*>(b), i), *type.list->item()))
                return false;
        return true;
    }
    case Shape::Map: {
        bool same = type.map->size(a) == type.map->size(b);
        if (same)
            type.map->forEach(a, [&](std::string_view key, const void* held) {
                auto* other = type.map->find(b, key);
                same = same && other && EqualValues(held, other, *type.map->item());
            });
        return same;
    }
    case Shape::Maybe: {
        auto* heldA = type.maybe->find(a);
        auto* heldB = type.maybe->find(b);
        if (!heldA || !heldB)
            return heldA == heldB;
        auto* item = type.maybe->item(heldA);  // pointers to a base class may point at records of different kinds
        return item == type.maybe->item(heldB) && EqualValues(heldA, heldB, *item);
    }
    case Shape::Json: return static_cast<const Json*>(a)->ToText() == static_cast<const Json*>(b)->ToText();
    case Shape::Custom: {
        std::string textA, textB;
        type.custom->write(textA, a);
        type.custom->write(textB, b);
        return textA == textB;
    }
    }
    return false;
}

// ---- Reading

namespace {
// Adds the place to the message of a JsonError. The result is a path such as "wallet: items: 3: amount: 300 does not fit".
template <class Read>
void ReadWithPath(std::string_view place, Read read) {
    try {
        read();
    } catch (const JsonError& error) {
        throw JsonError(Compose(place, ": ", error.what()));
    }
}

// Reads an integer, or an enumeration value by its name or number.
void ReadInteger(const Json& json, void* value, const ValueType& type) {
    if (json.IsText() && type.names) {
        auto& names = type.names();
        auto found = std::ranges::find(names, json.AsText(), &EnumName::name);
        if (found == names.end()) {
            std::string known;
            for (auto& [number, name] : names)
                known += Compose(known.empty() ? "" : ", ", name);
            throw JsonError(Compose("there is no \"", json.AsText(), "\" among ", known));
        }
        return Store(value, type, found->value);
    }

    if (type.size == 8 && !type.isSigned)
        return Store(value, type, static_cast<int64_t>(json.AsUnsigned()));

    int64_t number = json.AsInteger();
    Store(value, type, number);
    if (ReadStored(value, type) != number)
        throw JsonError(Compose(number, " does not fit"));
}

// Reads the members of a record from an object, or from an array with their values in the same order. Members that are missing keep their
// values. Items that the record doesn't know are an error, or are kept in its last member if that is called Unknown, or are ignored.
void ReadRecord(const Json& json, void* value, const RecordTable& table, const JsonReading& how) {
    auto& items = json.Items();
    if (json.IsArray()) {
        if (items.size() > table.members.size())
            throw JsonError(Compose(table.name, " has ", table.members.size(), " members, not ", items.size()));
        for (size_t i = 0; i < items.size(); ++i)
            ReadWithPath(table.members[i].name,
                         [&] { ReadValue(items[i], AddressOfMember(value, table.members[i]), *table.members[i].type, how); });
        return;
    }
    if (!json.IsObject())
        throw JsonError(Compose("expected ", table.name, ", found ", json.ToText().substr(0, 40)));
    size_t expected = 0;  // members usually come in the order of the table, so start searching after the last member that was found
    for (auto& item : items) {
        const RecordMember* found = nullptr;
        for (size_t i = 0; i < table.members.size() && !found; ++i) {
            auto& member = table.members[(expected + i) % table.members.size()];
            if (member.name == item.Name()) {
                found = &member;
                expected += i + 1;
            }
        }
        for (size_t i = 0; how.anyCase && !found && i < table.members.size(); ++i)
            if (EqualsAnyCase(table.members[i].name, item.Name()))
                found = &table.members[i];

        bool keepsUnknown = !table.members.empty() && table.members.back().name == Unknown;
        if (found && found->name != Unknown)
            ReadWithPath(found->name, [&] { ReadValue(item, AddressOfMember(value, *found), *found->type, how); });
        else if (how.refuseUnknown)
            throw JsonError(Compose(table.name, " has no member \"", item.Name(), "\""));
        else if (keepsUnknown)
            reinterpret_cast<Json*>(AddressOfMember(value, table.members.back()))->Set(item.Name(), item);
    }
}
}  // namespace

// Reads a value from JSON, as its type describes it. Throws JsonError if the JSON has another type.
void ReadValue(const Json& json, void* value, const ValueType& type, const JsonReading& how) {
    // A JSON null leaves a value unchanged if its type can't be empty.
    if (json.IsNull() && type.shape != Shape::Maybe && type.shape != Shape::Json)
        return;
    switch (type.shape) {
    case Shape::Bool: *static_cast<bool*>(value) = json.AsBool(); break;
    case Shape::Integer: ReadInteger(json, value, type); break;
    case Shape::Number: {
        double number = json.AsNumber();
        if (type.size == sizeof(double))
            *static_cast<double*>(value) = number;
        else if (std::abs(number) > std::numeric_limits<float>::max())
            throw JsonError(Compose(number, " does not fit"));
        else
            *static_cast<float*>(value) = static_cast<float>(number);
        break;
    }
    case Shape::Text: *static_cast<std::string*>(value) = json.AsText(); break;
    case Shape::Record: ReadRecord(json, value, type.record(), how); break;
    case Shape::List: {
        if (!json.IsArray())
            throw JsonError("expected a list");
        type.list->clear(value);
        for (size_t i = 0; i < json.Items().size(); ++i)
            ReadWithPath(Compose(i), [&] { ReadValue(json.Items()[i], type.list->add(value), *type.list->item(), how); });
        break;
    }
    case Shape::Map: {
        if (!json.IsObject())
            throw JsonError("expected an object");
        type.map->clear(value);
        for (auto& item : json.Items())
            ReadWithPath(item.Name(), [&] {
                auto* held = type.map->add(value, item.Name());
                if (!held)
                    throw JsonError("not a number that fits");
                ReadValue(item, held, *type.map->item(), how);
            });
        break;
    }
    case Shape::Maybe: {
        type.maybe->clear(value);
        if (json.IsNull())
            break;
        // If there are several kinds of records, make() finds out which kind the JSON describes, creates such a record and sets chosenKind.
        const ValueType* chosenKind = nullptr;
        auto* held = type.maybe->make(value, json, chosenKind);
        ReadValue(json, held, chosenKind ? *chosenKind : *type.maybe->item(held), how);

        // item() reads the kind from the record. If the JSON contains the kind twice, it may not be the one that make() has created. Code
        // that relies on the kind would then use the record as the wrong class.
        bool hasOtherKind = chosenKind && type.maybe->item(held) != chosenKind;
        if (hasOtherKind)
            throw JsonError("a record contains its kind twice, with different values");
        break;
    }
    case Shape::Json: *static_cast<Json*>(value) = json; break;
    case Shape::Custom: type.custom->read(json, value); break;
    }
}

void ReadText(std::string_view text, void* value, const ValueType& type, const JsonReading& how) {
    ReadValue(Json::Parse(text), value, type, how);
}

// ---- Records of different kinds

// Returns the kind of record that the JSON describes. Its item `member` contains the number or the name of the kind.
const RecordKind& RecordKinds::Find(const Json& record, const RecordTable& base) const {
    auto* number = record.FindAnyCase(member);
    if (!number)
        return Find(base.defaults, base);  // the other overload: returns the kind of a new record

    int64_t wanted = 0;
    for (auto& entry : base.members)
        if (entry.name == member) {
            // ReadValue() converts the number or name to the type of this member, an enumeration of 1 to 8 bytes, and writes only these
            // bytes. ReadStored() makes a whole int64_t of them.
            ReadValue(*number, &wanted, *entry.type);
            wanted = ReadStored(&wanted, *entry.type);
        }
    for (auto& kind : kinds)
        if (kind.number == wanted)
            return kind;
    throw JsonError(Compose("no record has ", member, " ", wanted));
}

const RecordKind& RecordKinds::Find(const void* record, const RecordTable& base) const {
    for (auto& entry : base.members)
        if (entry.name == member)
            for (auto& kind : kinds)
                if (kind.number == ReadStored(AddressOfMember(record, entry), *entry.type))
                    return kind;
    throw JsonError(Compose("this ", base.name, " is of no kind that has a record"));
}
