#include "Server/AnswerFaults.h"

#include <algorithm>

namespace {
// Replaces a value, but keeps its name in the object that contains it.
void ReplaceValue(Json& target, const Json& value) {
    auto object = Json::Object();
    target = std::move(object.Set(target.Name(), value));
}
}  // namespace

// Changes single members of the answer, at any depth. Members with the value null are removed.
void MergeJson(Json& answer, const Json& changes) {
    if (!changes.IsObject()) {
        ReplaceValue(answer, changes);
        return;
    }
    if (!answer.IsObject())
        ReplaceValue(answer, Json::Object());  // a number, a text or a list can't have members

    for (auto& change : changes.Items()) {
        auto& members = answer.Items();
        auto member = std::find_if(members.begin(), members.end(), [&](auto& item) { return item.Name() == change.Name(); });
        bool exists = member != members.end();
        if (!change.IsNull())
            MergeJson(exists ? *member : answer.Set(change.Name(), {}), change);
        else if (exists)
            members.erase(member);
    }
}

namespace {
size_t CountValues(const Json& json) {
    size_t count = 0;
    for (auto& item : json.Items())
        count += 1 + CountValues(item);
    return count;
}

// Returns the parent of value number `number`, counted from 0 in the order of the text, and sets `index` to the value's position in this
// parent. Returns null if there are fewer values. `number` then contains the number that is left for the rest of the text.
Json* FindParent(Json& json, size_t& number, size_t& index) {
    auto& items = json.Items();
    for (size_t i = 0; i < items.size(); ++i) {
        if (number == 0) {
            index = i;
            return &json;
        }
        --number;

        auto* parent = FindParent(items[i], number, index);
        if (parent)
            return parent;
    }
    return nullptr;
}
}  // namespace

// Damages one value at any depth of the answer, so that tests find out whether the game can cope with it.
void CorruptRandomValue(Json& answer, std::mt19937& random) {
    size_t count = CountValues(answer);
    size_t number = count == 0 ? 0 : random() % count;
    size_t index = 0;
    auto* parent = FindParent(answer, number, index);  // sets `index`; null if the answer contains no values

    const Json replacements[] = {{}, Json::Object(), Json::Array(), "", "maintenance", 0, -1, 1e300, false};
    constexpr size_t RemoveValue = std::size(replacements);
    auto choice = random() % (RemoveValue + 1);
    if (!parent)
        answer = replacements[choice % std::size(replacements)];
    else if (choice == RemoveValue)
        parent->Items().erase(parent->Items().begin() + static_cast<ptrdiff_t>(index));
    else
        ReplaceValue(parent->Items()[index], replacements[choice]);
}
