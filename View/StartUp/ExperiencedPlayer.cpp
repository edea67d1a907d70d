#include "View/StartUp/ExperiencedPlayer.h"

#include "Features/Areas/AreasModel.h"
#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Family/FamilyModel.h"
#include "Features/Guilds/GuildsModel.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Features/LuckyMail/LuckyMailModel.h"
#include "Features/MomsGift/MomsGiftModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Settings/GeneralSettings.h"
#include "View/Tutorials/LevelToolTutorials.h"

#include <algorithm>

namespace {
template <class Feature>
bool IsUnlocked() {
    return Feature::Instance().IsUnlocked();
}

template <RewardType Type>
bool IsPowerUpUnlocked() {
    auto* powerUp = WalletModel::Instance().GetPowerUp(Type);
    return powerUp && !powerUp->IsLocked();
}

// A tutorial of the home screen, and whether the player has already unlocked what it explains.
struct HomeLesson {
    TutorialStep step;
    bool (*isUnlocked)();
};
constexpr HomeLesson Lessons[] = {
    {TutorialStep::MomsGiftIntroduction, [] { return MomsGiftModel::Instance().Unlocked(); }},
    {TutorialStep::TeamIntroduction, IsUnlocked<GuildsModel>},
    {TutorialStep::CollectionIntroduction, IsUnlocked<CollectionModel>},
    {TutorialStep::BattlePassIntroduction, IsUnlocked<BattlePassModel>},
    {TutorialStep::RecallPowerUpIntroduction, IsPowerUpUnlocked<RewardType::MagnetPowerUp>},
    {TutorialStep::ChopperPowerUpIntroduction, IsPowerUpUnlocked<RewardType::BalloonPowerUp>},
    {TutorialStep::MegaChopperPowerUpIntroduction, IsPowerUpUnlocked<RewardType::ZeppelinPowerUp>},
    {TutorialStep::LuckyGuess, IsUnlocked<LuckyGuessEventModel>},
    {TutorialStep::BlackJackIntroduction, IsUnlocked<BlackJackModel>},
    {TutorialStep::HiddenGardenIntroduction, IsUnlocked<HiddenGardenModel>},
    {TutorialStep::HappyMealIntroduction, IsUnlocked<HappyMealModel>},
    {TutorialStep::LuckyMail, IsUnlocked<LuckyMailModel>},
    {TutorialStep::BalloonHuntIntroduction, IsUnlocked<BalloonHuntModel>},
};

void UnlockAllCharacters() {
    auto& family = FamilyModel::Instance();
    family.UnlockFamily();
    for (auto id : family.Characters())
        family.UnlockCharacter(id);
}
}  // namespace

// For developers: makes a new player look like one who has won this many levels.
void ExperiencedPlayer::SetUpProgress(int wonLevels) {
    int lastLevel = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
    wonLevels = std::min(wonLevels, lastLevel);

    ProgressionModel::Instance().ReachLevel(wonLevels + 1);
    AreasModel::Instance().FurnishForWonLevels(wonLevels);
    LevelToolTutorials::FinishEarlierTutorials();
}

// Marks the tutorials of everything that was unlocked before the current level as seen, and does what the player would have done in them:
// unlock the family, and choose a name.
void ExperiencedPlayer::FinishHomeTutorials() {
    // Go back by one level for a moment, so that IsUnlocked() is false for the features that the current level unlocks.
    auto& progression = ProgressionModel::Instance();
    int level = progression.CurrentUserJourneyLevel();
    progression.ReachLevel(level - 1);

    for (auto& lesson : Lessons)
        if (lesson.isUnlocked())
            TutorialModel::Instance().FinishTutorial(lesson.step, /*saveInCompleted=*/true);
    if (FamilyModel::Instance().HasReachedUnlockedLevel())
        UnlockAllCharacters();
    if (progression.WonLevels() >= GeneralSettings::Instance().changeUsernameTutorial)
        UserModel::Instance().UpdateUsername("Marigold");

    progression.ReachLevel(level);
}
