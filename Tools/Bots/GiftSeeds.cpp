#include "GiftSeeds.h"

#include "Settings/Economy/MomsGiftSettings.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "Simulation/BotSimulatorManager.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/JsonPage.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <algorithm>

namespace {
using Seeds = std::vector<BotOutputData>;

Seeds& ListOf(LevelSettingsSeeds& seeds, BroughtGift gift) {
    Seeds* lists[2][3] = {{&seeds.m1, &seeds.m2, &seeds.m3}, {&seeds.scSeeds.m1, &seeds.scSeeds.m2, &seeds.scSeeds.m3}};
    return *lists[gift.superCopterEnabled][gift.momGiftLevel - 1];
}

// A file without news isn't touched.
void Write(const std::string& resource, const std::string& text) {
    if (text != Resources::Read(resource))
        FileUtils::WriteToFile(Resources::Folder(), Compose("Resources/", resource, ".json"), text);
}

bool IsHard(LevelDifficulty difficulty) { return difficulty == LevelDifficulty::Hard || difficulty == LevelDifficulty::ExtraHard; }
}  // namespace

std::string GiftSeeds::Complete(int file, BotSettings settings, unsigned threads) {
    // Measured as the level's usual deals are: one card more must mean the same.
    settings.BotType = BotType::Standard;
    settings.AlgorithmType = AlgorithmType::Backtracking;
    settings.maxBranches = 150;
    auto level = LevelSettingsLoader::Load(file);
    int cards = level.Input.GetMomsGiftIdealDeckSize();
    std::string found;
    for (bool superCopterEnabled : {false, true})
        for (int momGiftLevel = 1; momGiftLevel <= 3; ++momGiftLevel) {
            BroughtGift gift{momGiftLevel, superCopterEnabled};
            auto& list = ListOf(level.Input.Seeds, gift);
            bool isOld = std::any_of(list.begin(), list.end(), [&](auto& output) { return output.IdealDeckSize != cards; });
            if (isOld || list.size() < Wanted)
                list = BotSimulatorManager::RunBotsWithMomsGift(Compose("Level", file), level.Input, settings, gift, Wanted, threads);
            found += Compose(momGiftLevel == 1 && superCopterEnabled ? "   " : " ", list.size());
        }
    // The level's times stay: its usual deals are the same, and so are those that players have had.
    Write(LevelSettingsLoader::GetResourcesPath(file), ToJson(level, {.omitDefaults = true}) + "\n");
    return found;
}

bool GiftSeeds::IsUsedBy(const LevelJourneySettings& journey, int userLevel) {
    return userLevel >= MomsGiftSettings::Instance().SeedsControlLevel && IsHard(journey.UserDifficulty);
}

void GiftSeeds::EnterInJourney() {
    auto file = Json::Parse(Resources::Read("Settings/UserJourneySettings"));
    auto& journey = UserJourneySettings::Instance().levelJourneySettingsList;
    auto& rows = file.Set("levelJourneySettingsList", file["levelJourneySettingsList"]).Items();
    for (size_t i = 0; i < journey.size(); ++i) {
        if (!IsUsedBy(journey[i], static_cast<int>(i) + 1))
            continue;
        auto seeds = LevelSettingsLoader::Load(journey[i].InternalLevel).Input.Seeds;
        if (seeds.HasMomGifts())
            rows[i].Set("MomGiftControl", true);
        if (seeds.HasSuperCopterSeeds())
            rows[i].Set("SuperCopterControl", true);
    }
    Write("Settings/UserJourneySettings", ToPage(file));
}
