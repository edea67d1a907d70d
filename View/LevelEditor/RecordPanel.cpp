#include "View/LevelEditor/RecordPanel.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Contains.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "View/Popup/AlertPopup.h"
#include "View/Popup/EditorInputFieldPopup.h"

#include <algorithm>

COMPONENT(RecordPanelRow, Component, nameLabel, valueLabel, OnClick)
COMPONENT(RecordPanel, Component, title, list, row, hidden)

using Shape = ValueType::Shape;

void RecordPanelRow::Show(std::string_view name, std::string_view value, Callback<> onClick) {
    nameLabel->SetText(name);
    valueLabel->SetText(value);
    _onClick = std::move(onClick);
}

namespace {
// Returns whether a record consists only of numbers, such as a position. The user types these numbers in one line.
bool HasOnlyNumbers(const ValueType& type) {
    if (type.shape != Shape::Record)
        return false;
    auto& members = type.record().members;
    return std::all_of(members.begin(), members.end(), [](auto& member) { return member.type->shape == Shape::Number; });
}

// Returns whether the user must first choose the type of a new record, which is its first member.
bool MustChooseType(const void* value, const ValueType& type) {
    if (type.shape != Shape::Record)
        return false;
    auto& kind = type.record().members.front();
    std::string text;
    WriteValue(text, static_cast<const char*>(value) + kind.offset, *kind.type, {.enumNames = true});
    bool hasName = text.starts_with('"');  // an enum without a valid name is written as a number
    return kind.type->names && !hasName;
}

// Returns a value as the panel shows it: a position as "10, 20", everything else as JSON without quotes, and "none" if it is empty.
std::string TextOf(const void* value, const ValueType& type) {
    std::string text;
    if (HasOnlyNumbers(type)) {
        for (auto& member : type.record().members) {
            text += text.empty() ? "" : ", ";
            WriteValue(text, static_cast<const char*>(value) + member.offset, *member.type);
        }
        return text;
    }

    WriteValue(text, value, type, {.omitDefaults = true, .enumNames = true});
    std::erase(text, '"');
    bool isEmpty = text == "null" || text == "[]";
    return isEmpty ? "none" : text;
}
}  // namespace

// ---- Navigation

// Returns the content of an optional value, or a Value without data if it is empty. Returns any other value itself.
RecordPanel::Value RecordPanel::Value::UnwrapOptional() const {
    if (!data || type->shape != Shape::Maybe)
        return *this;
    auto* content = const_cast<void*>(type->maybe->find(data));
    return content ? Value{content, type->maybe->item(content)}.UnwrapOptional() : Value{nullptr, type};
}

// Returns a member of a record, or an entry of a list.
RecordPanel::Value RecordPanel::FindMember(Value outer, size_t index) const {
    auto [data, type] = outer.UnwrapOptional();
    if (!data)
        return {nullptr, nullptr};

    if (type->shape == Shape::Record && index < type->record().members.size()) {
        auto& member = type->record().members[index];
        return {static_cast<char*>(data) + member.offset, member.type};
    }
    if (type->shape == Shape::List && index < type->list->size(data))
        return {type->list->at(data, index), type->list->item()};
    return {nullptr, nullptr};
}

RecordPanel::Value RecordPanel::OpenedValue() const {
    auto value = _root;
    for (auto& step : _path)
        value = FindMember(value, step.index);
    return value;
}

void RecordPanel::GoBack() {
    _path.pop_back();
    Refresh();
}

// ---- Display

// If the previous record had the same type, the same member stays open, so that the user can compare it. Goes back to the next outer member
// that this record has, too.
void RecordPanel::Show(std::string_view name, void* record, const ValueType* type) {
    if (type != _root.type)
        _path.clear();
    _name = name;
    _root = {record, type};
    while (!_path.empty() && !OpenedValue().UnwrapOptional().data)
        _path.pop_back();
    Refresh();
}

// Shows a list of choices instead of a record, until the user chooses one or goes back.
void RecordPanel::ShowChoices(std::string_view name, const std::vector<std::string>& choices, Callback<size_t> onChosen) {
    list->content->DestroyChildren();
    title->SetText(name);
    _onChosen = std::move(onChosen);

    for (size_t i = 0; i < choices.size(); ++i)
        AddRow(choices[i], "", {*this, [this, i] {
                                    auto onChosen = std::move(_onChosen);  // the call may show other choices, which replace _onChosen
                                    onChosen(i);
                                }});
    AddRow("Back", "", {*this, &RecordPanel::Refresh});
    list->SetOffset(0);
}

void RecordPanel::AddRow(std::string_view name, std::string_view text, Callback<> onClick) {
    SceneObject::FromTemplate(row, list->content)->Get<RecordPanelRow>()->Show(name, text, std::move(onClick));
}

// Lists what is open now: the members of a record, the entries of a list, or the names that an enum can have.
void RecordPanel::Refresh() {
    list->content->DestroyChildren();
    list->SetOffset(0);

    auto text = _name;
    for (auto& step : _path)
        text += " / " + step.name;
    title->SetText(text);
    if (!_root.data)
        return;

    if (!_path.empty())
        AddRow("Back", "", {*this, &RecordPanel::GoBack});
    auto shown = OpenedValue().UnwrapOptional();
    switch (shown.type->shape) {
    case Shape::Record: ListMembers(shown); break;
    case Shape::List: ListEntries(shown); break;
    default: ListNames(shown);  // an enum: all other values are typed or switched, and never opened
    }

    // The user can remove an entry of a list, or empty an optional value.
    if (_path.empty())
        return;
    auto outer = _root;
    for (size_t i = 0; i + 1 < _path.size(); ++i)
        outer = FindMember(outer, _path[i].index);
    bool isListEntry = outer.UnwrapOptional().type->shape == Shape::List;
    bool isOptional = OpenedValue().type->shape == Shape::Maybe;
    if (isListEntry || isOptional)
        AddRow("Remove", "", {*this, &RecordPanel::RemoveOpened});
}

void RecordPanel::ListMembers(Value record) {
    auto& members = record.type->record().members;
    for (size_t i = 0; i < members.size(); ++i) {
        auto& name = members[i].name;
        bool isId = _path.empty() && name == "Id";  // the title already shows it
        bool isHidden = Contains(hidden, name);
        if (!isId && !isHidden)
            AddValue(name, FindMember(record, i), i);
    }
}

void RecordPanel::ListEntries(Value list) {
    for (size_t i = 0; i < list.type->list->size(list.data); ++i)
        AddValue(Compose(i + 1), FindMember(list, i), i);
    AddRow("Add", "", {*this, &RecordPanel::AddEntry});
}

// Lists the names of an enum. A tap on a name chooses it and goes back to the record.
void RecordPanel::ListNames(Value value) {
    for (auto& [number, name] : value.type->names())
        AddRow(name, "", {*this, [this, number] {
                              auto chosen = OpenedValue();
                              _path.pop_back();
                              Change(chosen, number);
                          }});
}

void RecordPanel::AddValue(std::string_view name, Value value, size_t index) {
    constexpr size_t MaxLength = 40;
    auto text = TextOf(value.data, *value.type);
    if (text.size() > MaxLength)
        text = text.substr(0, MaxLength) + "…";
    AddRow(name, text, {*this, [this, step = Step{index, std::string(name)}] { OnValueClicked(step); }});
}

// ---- Changes

// A tap on a value changes it, if it is a switch. Otherwise asks for a new text or number, or opens the value: it then shows its parts, or
// the names that an enum can have.
void RecordPanel::OnValueClicked(const Step& step) {
    auto value = FindMember(OpenedValue(), step.index);
    auto content = value.UnwrapOptional();
    bool isEmptyOptional = !content.data;
    if (isEmptyOptional) {
        _path.push_back(step);  // Change() then shows the new value
        Change(value, Json::Object());  // fills it with default settings, which the user can change now
        return;
    }

    auto shape = content.type->shape;
    if (shape == Shape::Bool) {
        Change(content, !*static_cast<bool*>(content.data));
        return;
    }
    // The user types a record of numbers, for example a position, as one text: "10, 20".
    bool isRecordWithMembers = shape == Shape::Record && !HasOnlyNumbers(*content.type);
    bool isEnum = shape == Shape::Integer && content.type->names;
    if (!isRecordWithMembers && !isEnum && shape != Shape::List) {
        ShowInputField(step);
        return;
    }

    _path.push_back(step);
    Refresh();
}

void RecordPanel::ShowInputField(const Step& step) {
    auto content = FindMember(OpenedValue(), step.index).UnwrapOptional();
    bool isText = content.type->shape == Shape::Text;
    auto text = isText ? *static_cast<std::string*>(content.data) : TextOf(content.data, *content.type);
    auto onTyped = [this, index = step.index](const std::string& typed) { OnTyped(index, typed); };
    EditorInputFieldPopup::Show(step.name, {*this, onTyped}, text);
}

// Changes a member to what the user has typed. If it doesn't fit, shows how to type it, and changes nothing.
void RecordPanel::OnTyped(size_t index, const std::string& text) {
    auto value = FindMember(OpenedValue(), index).UnwrapOptional();
    if (!value.data)
        return;

    Json typed = text;
    bool isText = value.type->shape == Shape::Text;
    try {
        if (!isText)
            // The user types a position as "10, 20". This is read as the list [10, 20].
            typed = Json::Parse(HasOnlyNumbers(*value.type) ? "[" + text + "]" : text);
    } catch (const JsonError&) {
        auto example = TextOf(value.data, *value.type);
        AlertPopup::ShowError(Compose("\"", text, "\" doesn't fit. Type it like this: ", example));
        return;
    }
    Change(value, typed);  // also refuses a value of the wrong type
}

// If the new value doesn't fit, restores the old one, because a part of the new one may have been read already.
void RecordPanel::Change(Value value, const Json& json) {
    std::string oldValue;
    WriteValue(oldValue, value.data, *value.type);
    changing.Raise();

    try {
        ReadValue(json, value.data, *value.type);
    } catch (const JsonError& error) {
        ReadValue(Json::Parse(oldValue), value.data, *value.type);
        AlertPopup::ShowError(error.what());
    }
    changed.Raise();
}

// Adds an entry to the opened list and opens it. A new effect of a card, for example, does nothing until the user chooses which effect it
// is. So this choice opens at once.
void RecordPanel::AddEntry() {
    auto list = OpenedValue().UnwrapOptional();
    changing.Raise();
    auto* entry = list.type->list->add(list.data);  // list.type describes the C++ type of the list, list.data is its address
    auto* entryType = list.type->list->item();
    if (entryType->shape == Shape::Maybe)
        ReadValue(Json::Object(), entry, *entryType);  // an optional entry would be empty: fills it with default settings

    size_t index = list.type->list->size(list.data) - 1;
    _path.push_back({index, Compose(index + 1)});  // opens the entry
    auto added = OpenedValue().UnwrapOptional();
    if (MustChooseType(added.data, *added.type))
        _path.push_back({0, std::string(added.type->record().members.front().name)});  // opens this choice, always the first member
    changed.Raise();
}

// Removes the opened entry from its list, or empties the opened optional value.
void RecordPanel::RemoveOpened() {
    auto removed = _path.back().index;
    auto value = OpenedValue();
    _path.pop_back();
    auto parent = OpenedValue().UnwrapOptional();
    bool isListEntry = parent.type->shape == Shape::List;
    if (!isListEntry) {
        Change(value, /*json=*/{});  // null empties an optional value
        return;
    }

    // The panel knows the type of the list only at run time, and such a list can't erase an entry. So replaces the whole list.
    std::string text;
    WriteValue(text, parent.data, *parent.type);
    auto json = Json::Parse(text);
    json.Items().erase(json.Items().begin() + static_cast<long>(removed));
    Change(parent, json);
}
