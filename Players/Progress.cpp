#include "Players/Progress.h"

#include "Model/Progression/ProgressionData.h"
#include "Utility/Log.h"

namespace {
struct Entry {
    const char* name;
    Progress::Describe describe;
};
std::vector<Entry>& Entries() {
    static auto& entries = *new std::vector<Entry>;
    return entries;
}
}  // namespace

bool Progress::Register(const char* name, Describe describe) {
    Entries().push_back({name, describe});
    return true;
}

// Tools kill the game at a random moment and start it again. Then they check with this function that the player has lost no progress. An
// event that is missing now is no fault, because it may have ended meanwhile.
std::vector<std::string> Progress::FindFaults(const UserData& before, const UserData& now) {
    std::vector<std::string> faults;
    for (auto& [name, describe] : Entries()) {
        auto saved = describe(before), loaded = describe(now);
        if (loaded && loaded->event == 0)
            faults.push_back(Compose("there is a ", name, " without an id"));

        bool isSameEvent = saved && loaded && saved->event == loaded->event;
        // An empty state means that there is nothing to compare at the moment.
        bool hasBothStates = isSameEvent && !saved->state.empty() && !loaded->state.empty();
        if (hasBothStates && saved->state != loaded->state)
            faults.push_back(Compose(name, " went from ", saved->state, " to ", loaded->state));
    }
    return faults;
}

// Compares only the number of won levels, because a level during which the game is killed counts as lost.
PROGRESS(Levels, data.Get<ProgressionData>(), Compose(state.wonLevel))
