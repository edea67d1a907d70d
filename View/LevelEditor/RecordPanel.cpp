#include "View/LevelEditor/RecordPanel.h"

#include "Engine/Templates/ComponentTable.h"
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
bool IsNumbers(const ValueType& type) {
    if (type.shape != Shape::Record)
        return false;
    auto& members = type.record().members;
    return std::all_of(members.begin(), members.end(), [](auto& member) { return member.type->shape == Shape::Number; });
}

// Returns whether the user must first choose the type of a new record, which is its first member.
bool NeedsChoice(const void* value, const ValueType& type) {
    if (type.shape != Shape::Record)
        return false;
    auto& kind = type.record().members.front();
    std::string text;
    WriteValue(text, static_cast<const char*>(value) + kind.offset, *kind.type, {.enumNames = true});
    return kind.type->names && !text.starts_with('"');
}

std::string TextOf(const void* value, const ValueType& type) {
    std::string text;
    if (IsNumbers(type)) {
        for (auto& member : type.record().members) {
            text += text.empty() ? "" : ", ";
            WriteValue(text, static_cast<const char*>(value) + member.offset, *member.type);
        }
        return text;
    }
    WriteValue(text, value, type, {.omitDefaults = true, .enumNames = true});
    std::erase(text, '"');
    return text == "null" ? "none" : text == "[]" ? "none" : text;
}
}  // namespace

// ---- Navigation

RecordPanel::Value RecordPanel::Value::Held() const {
    if (!data || type->shape != Shape::Maybe)
        return *this;
    auto* held = const_cast<void*>(type->maybe->find(data));
    return held ? Value{held, type->maybe->item(held)}.Held() : Value{nullptr, type};
}

RecordPanel::Value RecordPanel::Inside(Value outer, size_t index) const {
    auto [data, type] = outer.Held();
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

RecordPanel::Value RecordPanel::Open() const {
    auto value = _root;
    for (auto& step : _way)
        value = Inside(value, step.index);
    return value;
}

void RecordPanel::GoBack() {
    _way.pop_back();
    Refresh();
}

// ---- Display

void RecordPanel::Show(std::string_view name, void* record, const ValueType* type) {
    if (type != _root.type)
        _way.clear();
    _name = name;
    _root = {record, type};
    while (!_way.empty() && !Open().Held().data)
        _way.pop_back();
    Refresh();
}

void RecordPanel::ShowChoices(std::string_view name, const std::vector<std::string>& choices, Callback<size_t> onChosen) {
    list->content->DestroyChildren();
    title->SetText(name);
    _onChosen = std::move(onChosen);
    for (size_t i = 0; i < choices.size(); ++i)
        AddRow(choices[i], "", {*this, [this, i] {
                                    auto onChosen = std::move(_onChosen);
                                    onChosen(i);
                                }});
    AddRow("Back", "", {*this, &RecordPanel::Refresh});
    list->SetOffset(0);
}

void RecordPanel::AddRow(std::string_view name, std::string_view text, Callback<> onClick) {
    SceneObject::FromTemplate(row, list->content)->Get<RecordPanelRow>()->Show(name, text, std::move(onClick));
}

void RecordPanel::Refresh() {
    list->content->DestroyChildren();
    list->SetOffset(0);
    auto text = _name;
    for (auto& step : _way)
        text += " / " + step.name;
    title->SetText(text);
    if (!_root.data)
        return;
    if (!_way.empty())
        AddRow("Back", "", {*this, &RecordPanel::GoBack});
    auto shown = Open().Held();
    switch (shown.type->shape) {
    case Shape::Record: ListMembers(shown); break;
    case Shape::List: ListEntries(shown); break;
    default: ListNames(shown);
    }
    if (_way.empty())
        return;
    auto outer = _root;
    for (size_t i = 0; i + 1 < _way.size(); ++i)
        outer = Inside(outer, _way[i].index);
    if (outer.Held().type->shape == Shape::List || Open().type->shape == Shape::Maybe)
        AddRow("Remove", "", {*this, &RecordPanel::RemoveOpened});
}

void RecordPanel::ListMembers(Value record) {
    auto& members = record.type->record().members;
    for (size_t i = 0; i < members.size(); ++i)
        if (std::find(hidden.begin(), hidden.end(), members[i].name) == hidden.end() && !(_way.empty() && members[i].name == "Id"))
            AddValue(members[i].name, Inside(record, i), i);
}

void RecordPanel::ListEntries(Value list) {
    for (size_t i = 0; i < list.type->list->size(list.data); ++i)
        AddValue(Compose(i + 1), Inside(list, i), i);
    AddRow("Add", "", {*this, &RecordPanel::AddEntry});
}

void RecordPanel::ListNames(Value value) {
    for (auto& [number, name] : value.type->names())
        AddRow(name, "", {*this, [this, number] {
                              auto chosen = Open();
                              _way.pop_back();
                              Change(chosen, number);
                          }});
}

void RecordPanel::AddValue(std::string_view name, Value value, size_t index) {
    constexpr size_t Longest = 40;
    auto text = TextOf(value.data, *value.type);
    if (text.size() > Longest)
        text = text.substr(0, Longest) + "…";
    AddRow(name, text, {*this, [this, step = Step{index, std::string(name)}] { OnValueClicked(step); }});
}

// ---- Changes

void RecordPanel::OnValueClicked(const Step& step) {
    auto value = Inside(Open(), step.index);
    auto held = value.Held();
    if (!held.data) {
        _way.push_back(step);
        return Change(value, Json::Object());
    }
    bool isOpened = (held.type->shape == Shape::Record && !IsNumbers(*held.type)) || held.type->shape == Shape::List ||
                    (held.type->shape == Shape::Integer && held.type->names);
    if (held.type->shape == Shape::Bool)
        return Change(held, !*static_cast<bool*>(held.data));
    if (!isOpened)
        return Type(step);
    _way.push_back(step);
    Refresh();
}

void RecordPanel::Type(const Step& step) {
    auto held = Inside(Open(), step.index).Held();
    EditorInputFieldPopup::Show(step.name,
                                {*this,
                                 [this, index = step.index](const std::string& text) {
                                     auto value = Inside(Open(), index).Held();
                                     if (!value.data)
                                         return;
                                     bool isText = value.type->shape == Shape::Text;
                                     Json typed = text;
                                     try {
                                         if (!isText)
                                             typed = Json::Parse(IsNumbers(*value.type) ? "[" + text + "]" : text);
                                     } catch (const JsonError&) {
                                         auto example = TextOf(value.data, *value.type);
                                         AlertPopup::ShowTrouble(Compose("\"", text, "\" doesn't fit. Type it like this: ", example));
                                         return;
                                     }
                                     Change(value, typed);
                                 }},
                                held.type->shape == Shape::Text ? *static_cast<std::string*>(held.data) : TextOf(held.data, *held.type));
}

// If the new value doesn't fit, restores the old one, because a part of the new one may have been read already.
void RecordPanel::Change(Value value, const Json& json) {
    std::string before;
    WriteValue(before, value.data, *value.type);
    changing.Raise();
    try {
        ReadValue(json, value.data, *value.type);
    } catch (const JsonError& error) {
        ReadValue(Json::Parse(before), value.data, *value.type);
        AlertPopup::ShowTrouble(error.what());
    }
    changed.Raise();
}

void RecordPanel::AddEntry() {
    auto list = Open().Held();
    changing.Raise();
    auto* entry = list.type->list->add(list.data);
    if (auto* type = list.type->list->item(); type->shape == Shape::Maybe)
        ReadValue(Json::Object(), entry, *type);
    size_t index = list.type->list->size(list.data) - 1;
    _way.push_back({index, Compose(index + 1)});
    if (auto added = Open().Held(); NeedsChoice(added.data, *added.type))
        _way.push_back({0, std::string(added.type->record().members.front().name)});
    changed.Raise();
}

void RecordPanel::RemoveOpened() {
    auto removed = _way.back().index;
    auto value = Open();
    _way.pop_back();
    auto list = Open().Held();
    if (list.type->shape != Shape::List)
        return Change(value, {});
    std::string text;
    WriteValue(text, list.data, *list.type);
    auto json = Json::Parse(text);
    json.Items().erase(json.Items().begin() + static_cast<long>(removed));
    Change(list, json);
}
