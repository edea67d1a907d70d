#include "Simulation/GiftSeeds.h"

#include "Simulation/BotSimulatorManager.h"
#include "Simulation/WinRateBotFactory.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
using Seeds = std::vector<BotOutputData>;

Seeds& SeedsFor(LevelSettingsSeeds& seeds, BroughtGift gift) {
    auto& withSuperCopter = seeds.scSeeds;
    Seeds* lists[2][3] = {{&seeds.m1, &seeds.m2, &seeds.m3}, {&withSuperCopter.m1, &withSuperCopter.m2, &withSuperCopter.m3}};
    return *lists[gift.superCopterEnabled][gift.momGiftLevel - 1];
}

// Returns whether the solver still needs the right number of cards for each of these seeds.
bool StillFit(const Seeds& seeds, const std::string& levelName, LevelSettingsInput level, BotSettings settings, BroughtGift gift,
              unsigned threads) {
    int neededCards = level.GetMomsGiftIdealDeckSize();
    // The stored number of cards must be right, too: the lower it is, the more cards of the stock become less useful to the player.
    bool isOutdated = std::any_of(seeds.begin(), seeds.end(), [&](auto& seed) { return seed.IdealDeckSize != neededCards; });
    if (isOutdated)
        return false;

    level.Seeds.botOutputs = seeds;
    settings.reuseSeeds = true;
    auto wonRuns = BotSimulatorManager::RunBotWithVersion(levelName, level, settings, gift, threads);
    return wonRuns.size() == seeds.size() &&
           std::all_of(wonRuns.begin(), wonRuns.end(), [&](auto& run) { return run.OnlyDeckNextCard == neededCards; });
}
}  // namespace

// The stored seeds for players with Mom's Gift, a bonus for wins in a row, were found for the stored level. So copies them only if nothing
// else in the level has changed since.
void GiftSeeds::CopyIfUnchanged(const LevelSettingsInput& stored, LevelSettingsInput& level) {
    auto withStoredSeeds = level;
    auto& seeds = withStoredSeeds.Seeds;
    seeds.m1 = stored.Seeds.m1;
    seeds.m2 = stored.Seeds.m2;
    seeds.m3 = stored.Seeds.m3;
    seeds.scSeeds = stored.Seeds.scSeeds;
    if (SameRecords(withStoredSeeds, stored))  // no other difference
        level = std::move(withStoredSeeds);
}

void GiftSeeds::Complete(LevelSettingsInput& level, const LevelJourneySettings& journey, int userLevel, const BotSettings& settings,
                         unsigned threads) {
    auto name = Compose("Level", journey.InternalLevel);
    for (bool superCopterEnabled : {false, true})
        for (int momGiftLevel = 1; momGiftLevel <= 3; ++momGiftLevel) {
            BroughtGift gift{momGiftLevel, superCopterEnabled};
            auto& seeds = SeedsFor(level.Seeds, gift);
            if (seeds.size() >= Wanted && StillFit(seeds, name, level, settings, gift, threads))
                continue;

            seeds.clear();  // the simulated players would still use the old seeds, which would change the result
            auto config = WinRateBotFactory::CreateConfig(level, journey, userLevel, gift);
            seeds = BotSimulatorManager::RunBotsWithMomsGift(name, config, settings, Wanted, threads);
            if (seeds.size() < Wanted)
                LogWarning(Compose(name, " has only ", seeds.size(), " seeds for players with level ", momGiftLevel, " of Mom's Gift",
                                   superCopterEnabled ? " and the super copter" : ""));
        }
}

std::string GiftSeeds::CountSeeds(const LevelSettingsSeeds& seeds) {
    auto& withSuperCopter = seeds.scSeeds;
    return Compose(seeds.m1.size(), ' ', seeds.m2.size(), ' ', seeds.m3.size(), "   ", withSuperCopter.m1.size(), ' ',
                   withSuperCopter.m2.size(), ' ', withSuperCopter.m3.size());
}
