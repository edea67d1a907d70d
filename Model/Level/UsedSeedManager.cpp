#include "Model/Level/UsedSeedManager.h"

#include "Utility/Contains.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Guard.h"
#include "Utility/Record.h"

namespace {
constexpr std::string_view UsedSeedsKey = "LevelUsedSeeds";

struct UsedSeedPrefs {
    std::vector<int64_t> UsedSeeds;
    RECORD(UsedSeedPrefs, UsedSeeds)
};
}  // namespace

void UsedSeedManager::Initialize() {
    _seeds.clear();
    if (Preferences::HasKey(UsedSeedsKey))
        Guard("the seeds of lost levels", [&] { _seeds = FromJson<UsedSeedPrefs>(Preferences::GetString(UsedSeedsKey)).UsedSeeds; });
}

void UsedSeedManager::Save() { Preferences::SetString(UsedSeedsKey, ToJson(UsedSeedPrefs{_seeds})); }

// Remembers a seed, which decides how the cards are dealt, so that the next try of the level uses another one.
void UsedSeedManager::AddSeed(int64_t seed) {
    bool isKnown = Contains(_seeds, seed);
    if (isKnown)
        return;

    _seeds.push_back(seed);
    if (_seeds.size() > MaxUsedSeedSize)
        _seeds.erase(_seeds.begin());
    Save();
}

void UsedSeedManager::ClearSeeds(int64_t exclude) {
    Clear();
    AddSeed(exclude);
}
