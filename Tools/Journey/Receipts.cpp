#include "Receipts.h"

#include "Utility/Log.h"

#include <stdexcept>
#include <utility>

void Receipts::Enter(std::string_view what, int64_t event, int64_t part) {
    if (!_entries.emplace(what, event, part).second)
        throw std::runtime_error(Compose("the player gets ", what, ' ', part, " of event ", event, " a second time"));
    _news.emplace_back(what, event, part);
}

void Receipts::Forget() {
    for (auto& entry : std::exchange(_news, {}))
        _entries.erase(entry);
}
