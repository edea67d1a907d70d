#pragma once

#include "Engine/Input/Button.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Utility/Record.h"

class RecordPanelRow : public Component {
public:
    Ref<Label> nameLabel, valueLabel;

    void Show(std::string_view name, std::string_view value, Callback<> onClick);

private:
    void OnClick() { _onClick(); }

    Callback<> _onClick;
};

// Shows the members of any record, and lets the user change them. A tap on a member that has members of its own opens it. The panel can
// also show a list of choices.
class RecordPanel : public Component {
public:
    Ref<Label> title;
    Ref<ScrollRect> list;
    TemplateRef row;
    std::vector<std::string> hidden;  // names of members that aren't shown, because they are calculated from others
    Event<> changing{"record changing"}, changed{"record changed"};

    // The record must stay at its address until the next call. If the previous record had the same type, the same member stays open.
    void Show(std::string_view name, void* record, const ValueType* type);
    void ShowChoices(std::string_view name, const std::vector<std::string>& choices, Callback<size_t> onChosen);

private:
    struct Value {
        void* data;
        const ValueType* type;
        Value UnwrapOptional() const;  // the content of an optional value; data is null if it is empty
    };
    struct Step {
        size_t index;
        std::string name;
    };

    Value FindMember(Value outer, size_t index) const;
    Value OpenedValue() const;  // returns the value whose members are shown now
    void Refresh();
    void AddRow(std::string_view name, std::string_view text, Callback<> onClick);
    void ListMembers(Value record);
    void ListEntries(Value list);
    void ListNames(Value value);
    void AddValue(std::string_view name, Value value, size_t index);
    void OnValueClicked(const Step& step);
    void GoBack();
    void Change(Value value, const Json& json);
    void ShowInputField(const Step& step);
    void OnTyped(size_t index, const std::string& text);
    void AddEntry();
    void RemoveOpened();

    std::string _name;
    Value _root{nullptr, nullptr};
    std::vector<Step> _path;
    Callback<size_t> _onChosen;
};
