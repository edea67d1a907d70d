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

// Shows any record by the table of its members, and lets one change it. A tap opens what has more inside. It also lists what
// there is to choose from.
class RecordPanel : public Component {
public:
    Ref<Label> title;
    Ref<ScrollRect> list;
    TemplateRef row;
    std::vector<std::string> hidden;  // members that follow from others
    Event<> changing{"record changing"}, changed{"record changed"};

    // The record must stay where it is until the next call. Where the same kind was shown before, the same part is open.
    void Show(std::string_view name, void* record, const ValueType* type);
    void ShowChoices(std::string_view name, const std::vector<std::string>& choices, Callback<size_t> onChosen);

private:
    struct Value {
        void* data;
        const ValueType* type;
        Value Held() const;  // what an optional one holds; without data when it is missing
    };
    struct Step {
        size_t index;
        std::string name;
    };

    Value Inside(Value outer, size_t index) const;
    Value Open() const;  // what is shown
    void Refresh();
    void AddRow(std::string_view name, std::string_view text, Callback<> onClick);
    void ListMembers(Value record);
    void ListEntries(Value list);
    void ListNames(Value value);
    void AddValue(std::string_view name, Value value, size_t index);
    void OnValueClicked(const Step& step);
    void GoBack();
    void Change(Value value, const Json& json);
    void Type(const Step& step);
    void AddEntry();
    void RemoveOpened();

    std::string _name;
    Value _root{nullptr, nullptr};
    std::vector<Step> _way;
    Callback<size_t> _onChosen;
};
