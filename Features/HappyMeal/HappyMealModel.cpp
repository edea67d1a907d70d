#include "Features/HappyMeal/HappyMealModel.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Model/UserDataOrder.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Random/Random.h"
#include "Utility/Words.h"

#include <algorithm>

// ---- Shelf

bool HappyMealSettings::IsPlayable() const {
    auto isValid = [](const HappyMealStage& item) { return item.numJars >= 1 && item.numJars <= HappyMealJar::NumberOfJars; };
    return !stage.empty() && std::all_of(stage.begin(), stage.end(), isValid);
}

bool HappyMealChoices::IsEqual(const HappyMealChoices& other) const {
    return std::equal(Choices.begin(), Choices.end(), other.Choices.begin(), other.Choices.end(),
                      [](auto& choice, auto& otherChoice) { return choice.Jar == otherChoice.Jar; });
}

int HappyMealChoices::CountHits() const {
    return static_cast<int>(std::count_if(Choices.begin(), Choices.end(), [](auto& choice) { return choice.Hit; }));
}

// Creates a stage of a small game: the player has to find out in which order the jars belong on the shelf.
HappyMealCurrentStage HappyMealCurrentStage::Create(const HappyMealStage& stage) {
    HappyMealCurrentStage created;
    created.Reward = stage.reward;

    auto& kindsOfJars = created.ChosenIds;  // all kinds in a random order; the stage uses the first numJars
    for (int32_t id = 1; id <= HappyMealJar::NumberOfJars; ++id)
        kindsOfJars.push_back(id);
    FreeRandom random;
    random.Shuffle(kindsOfJars);

    auto& rightOrder = created.Cells;  // from the left; the player doesn't know it
    auto& tray = created.Deck;         // the jars that the player puts on the shelf
    for (int32_t i = 0; i < stage.numJars; ++i) {
        HappyMealJar jar{kindsOfJars[static_cast<size_t>(i)]};
        rightOrder.push_back({.Index = i, .Jar = jar});  // Index is saved, but not used
        tray.push_back({.Jar = jar});
    }
    random.Shuffle(rightOrder);
    return created;
}

// The player takes a jar from the tray. It goes to the first free place on the shelf, and its place on the tray stays empty.
size_t HappyMealCurrentStage::Place(HappyMealJar jar) {
    for (auto& cell : Cells)
        cell.Found = cell.Found || cell.Jar == jar;  // the player has tried this jar, in whatever place; saved, but not used
    for (auto& onTray : Deck)
        onTray.Used = onTray.Used || onTray.Jar == jar;

    // A place is free if its jar can't be shown. Places that have never been filled aren't in the list yet.
    auto& places = CurrentChoices.Choices;
    auto freePlace = std::find_if(places.begin(), places.end(), [](auto& choice) { return !choice.Jar.CanShow(); });
    if (freePlace == places.end())
        freePlace = places.emplace(places.end());
    freePlace->Jar = jar;
    return static_cast<size_t>(freePlace - places.begin());
}

bool HappyMealCurrentStage::IsFull() const {
    auto& places = CurrentChoices.Choices;
    return places.size() >= Cells.size() && std::all_of(places.begin(), places.end(), [](auto& choice) { return choice.Jar.CanShow(); });
}

// The player has filled the shelf. Jars in their right place stay there; all others go back to the tray, and their places are free again.
HappyMealChoices HappyMealCurrentStage::CheckShelf() {
    auto checkedShelf = std::exchange(CurrentChoices, {});
    for (size_t i = 0; i < checkedShelf.Choices.size(); ++i) {
        auto& choice = checkedShelf.Choices[i];
        auto& rightJar = Cells[i].Jar;
        choice.CanReveal = true;  // the screen may show whether the jar is right
        choice.Hit = choice.Hit || choice.Jar == rightJar;
        CurrentChoices.Choices.push_back(choice.Hit ? choice : HappyMealChoice{});
    }

    auto staysOnShelf = [&](HappyMealJar jar) {
        auto& choices = checkedShelf.Choices;
        return std::any_of(choices.begin(), choices.end(), [&](auto& choice) { return choice.Hit && choice.Jar == jar; });
    };
    auto& tray = Deck;
    tray.clear();
    for (size_t i = 0; i < Cells.size(); ++i) {
        HappyMealJar jar{ChosenIds[i]};  // the first ChosenIds are the jars of this stage, in the order of the tray
        if (!staysOnShelf(jar))
            tray.push_back({.Jar = jar});
    }

    PrevChoices.push_back(checkedShelf);
    return checkedShelf;
}

// ---- Stages

void HappyMealState::Begin() {
    Stage = HappyMealCurrentStage::Create(settings->stage.front());
    AnalyticsTracker::LogEvent("HappyMealEventStarted");
}

float HappyMealState::GetMilestoneProgress() const {
    return std::min(1.0f, static_cast<float>(StageIndex) / static_cast<float>(settings->stage.size()));
}

// The player pays for a spice jar and puts it on the shelf. If the shelf is full now, it is checked:
// - If all jars are right, the player gets the gift for this stage, and the next stage begins.
// - If the player had already tried the same order, the wrong jars are refunded.
HappyMealActionResult HappyMealModel::PickJar(HappyMealJar jar) {
    auto& stage = State()->Stage;
    AddCurrency(-1, RewardSource::HappyMealPickJar);

    HappyMealActionResult result;
    result.JarIndex = stage.Place(jar);
    result.UserChoice = stage.CurrentChoices.Choices[result.JarIndex];
    result.AllJarUsed = stage.IsFull();
    if (result.AllJarUsed) {
        result.SameOrder = std::any_of(stage.PrevChoices.begin(), stage.PrevChoices.end(),
                                       [&](auto& earlierShelf) { return earlierShelf.IsEqual(stage.CurrentChoices); });
        result.PrevChoices = stage.CheckShelf();
        auto& wrongJars = stage.Deck;  // they are back on the tray
        if (result.SameOrder) {
            AddCurrency(static_cast<int32_t>(wrongJars.size()), RewardSource::HappyMealSameOrder);
        } else if (wrongJars.empty() && !State()->FullyCompleted) {
            result.NewStage = true;
            result.Reward = stage.Reward;
            result.Reward.Assign(RewardSource::HappyMealMilestone);
            result.MainRewards = MoveToNextStage();
        }
    }
    SaveState();
    return result;
}

// Begins the next stage. After the last one, the game is over, and the player gets the rewards for all stages together. The server may have
// reduced the number of stages while the event is running, so StageIndex may be beyond the last stage.
Rewards HappyMealModel::MoveToNextStage() {
    auto& state = *State();
    AnalyticsTracker::LogEvent("HappyMealClearStage", {{"stageIndex", state.StageIndex}});
    ++state.StageIndex;

    auto& stages = state.settings->stage;
    auto nextStage = static_cast<size_t>(state.StageIndex);
    if (nextStage < stages.size()) {
        state.Stage = HappyMealCurrentStage::Create(stages[nextStage]);
        return {};
    }

    state.FullyCompleted = true;
    auto rewards = state.settings->mainRewards;
    for (auto& reward : rewards)
        reward.Assign(RewardSource::HappyMealFullyComplete);
    AnalyticsTracker::LogEvent("HappyMealCompleted");
    return rewards;
}

int HappyMealModel::GetNumUnusedJars() const {
    auto& deck = State()->Stage.Deck;
    return static_cast<int>(std::count_if(deck.begin(), deck.end(), [](auto& jar) { return !jar.Used; }));
}

void HappyMealModel::ResetState() {
    State().reset();
    SaveState();
}

// In the tutorial, the player takes the jars in the order of the tray. Puts a right jar first and a wrong one second, so that the player
// sees both results. Also makes sure that the player can pay for five jars.
void HappyMealModel::RigForTutorial() {
    auto& stage = State()->Stage;
    bool hasFilledShelf = !stage.PrevChoices.empty();
    bool canSecondJarBeWrong = stage.Cells.size() >= 3;  // with two jars, the second one is right if the first one is
    if (!hasFilledShelf && canSecondJarBeWrong) {
        auto& tray = stage.Deck;
        HappyMealJar rightForFirstPlace = stage.Cells[0].Jar, rightForSecondPlace = stage.Cells[1].Jar;
        auto firstJar = std::find_if(tray.begin(), tray.end(), [&](auto& onTray) { return onTray.Jar == rightForFirstPlace; });
        std::rotate(tray.begin(), firstJar, firstJar + 1);
        auto secondJar = std::find_if(tray.begin() + 1, tray.end(), [&](auto& onTray) { return onTray.Jar != rightForSecondPlace; });
        std::rotate(tray.begin() + 1, secondJar, secondJar + 1);

        for (auto& onTray : tray)
            onTray.Used = false;
        stage.CurrentChoices = {};
    }

    constexpr int32_t NeededJars = 5;
    if (Currency() < NeededJars)
        AddCurrency(NeededJars - Currency(), RewardSource::HappyMealTutorialRig);
}

// ---- Levels and server

int32_t HappyMealModel::CurrencyEarnedIn(const LevelFinishedArgs& level) const { return level.GetHappyMealPoints(); }
void HappyMealModel::PrepareLevel(LevelConfig& config) { config.LevelLiveEvents.CanEarnRainbowJars = CanEarnJars(); }
BasicWallet& HappyMealModel::Wallet() const { return WalletModel::Instance().Wallet().HappyMealWallet; }
void HappyMealModel::OnSyncResponse(const LiveEventSyncResponse& response) {
    UpdateState(State(), response.Find<HappyMealMsg>("happyMeal"));
}

// ---- Milestones for screens

std::vector<MiniGameMilestone> HappyMealModel::GetMilestonesList() const {
    std::vector<MiniGameMilestone> pages;
    for (auto& page : State()->settings->stage)
        pages.push_back({page.numJars, {page.reward}});
    return pages;
}

std::string HappyMealModel::GetTitle() const { return Words::Translate("HappyMeal/title_popup"); }

MODEL(HappyMealModel)
PART_OF_USER_DATA(std::optional<HappyMealState>, HappyMealState)
LIVE_EVENT(HappyMealModel, HappyMeal)
NOTIFICATION_BADGE(
    HappyMeal, [](auto& badge) { badge.Follow(HappyMealModel::Instance().ModelUpdated); },
    []() -> BadgeData {
        auto& game = HappyMealModel::Instance();
        if (!game.ShowEvent())
            return {};
        bool isEnough = game.Currency() >= game.GetNumUnusedJars();  // enough for a whole shelf
        return isEnough ? BadgeData::RedMark() : BadgeData{.Amount = game.Currency(), .IsRed = false};
    })
