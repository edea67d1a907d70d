#include "Server/AnswerFaults.h"

#include <algorithm>

namespace {
void Replace(Json& place, const Json& value) {
    auto holder = Json::Object();
    place = std::move(holder.Set(place.Name(), value));
}
}  // namespace

void MergeJson(Json& answer, const Json& changes) {
    if (!changes.IsObject())
        return Replace(answer, changes);
    for (auto& change : changes.Items()) {
        auto& items = answer.Items();
        auto found = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.Name() == change.Name(); });
        if (!change.IsNull())
            MergeJson(found == items.end() ? answer.Set(change.Name(), {}) : *found, change);
        else if (found != items.end())
            items.erase(found);
    }
}

namespace {
size_t Count(const Json& json) {
    size_t count = 0;
    for (auto& item : json.Items())
        count += 1 + Count(item);
    return count;
}

// Returns the parent of value number `place`, counted in the order of the text, and sets `index` to the value's position in this parent.
// Returns null if there are fewer values.
Json* FindParent(Json& json, size_t& place, size_t& index) {
    auto& items = json.Items();
    for (size_t i = 0; i < items.size(); ++i) {
        if (place-- == 0) {
            index = i;
            return &json;
        }
        if (auto* parent = FindParent(items[i], place, index))
            return parent;
    }
    return nullptr;
}
}  // namespace

void CorruptRandomValue(Json& answer, std::mt19937& random) {
    size_t count = Count(answer), index = 0;
    size_t place = count == 0 ? 0 : random() % count;
    auto* parent = FindParent(answer, place, index);
    const Json values[] = {{}, Json::Object(), Json::Array(), "", "maintenance", 0, -1, 1e300, false};
    auto choice = random() % (std::size(values) + 1);
    if (!parent)
        answer = values[choice % std::size(values)];
    else if (choice == std::size(values))
        parent->Items().erase(parent->Items().begin() + static_cast<ptrdiff_t>(index));
    else
        Replace(parent->Items()[index], values[choice]);
}
