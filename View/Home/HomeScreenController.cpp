#include "View/Home/HomeScreenController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Model/Level/LevelModel.h"
#include "View/Home/HomeButton.h"
#include "View/Home/MainScreenController.h"
#include "View/Popup/PopupManager.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(HomeScreenController, NavigationScreenView, header, playButtonController, roomMask, leftColumn, rightColumn)

void HomeScreenController::OnCreated() {
    for (auto& [column, holder] : {std::pair(HomeColumn::Left, leftColumn), std::pair(HomeColumn::Right, rightColumn)})
        for (auto& path : HomeButton::TemplatesOf(column))
            Guard(path, [&] { SceneObject::FromTemplate(path, holder); });
}

void HomeScreenController::OnStarted() { StartRoutine(StartFlow()); }

void HomeScreenController::OnUpdate() { roomMask->SetEnabled(Object().AnchoredPosition().x != 0); }

Routine HomeScreenController::WaitForNoPopups() {
    if (PopupManager::Instance().NumOfPopups() == 0)
        co_return;
    MainScreenController::EnableEvents();
    co_await Until([] { return PopupManager::Instance().NumOfPopups() == 0; });
}

Routine HomeScreenController::EnableEventsAndWaitForNoPopups() {
    MainScreenController::EnableEvents();
    co_await NextFrame();
    co_await WaitForNoPopups();
    MainScreenController::DisableEvents();
}

Routine HomeScreenController::WaitForPlayer() {
    MainScreenController::EnableEvents();
    co_await Until([] { return MainScreenController::Instance->IsHomeScreenSelected() && PopupManager::Instance().NumOfPopups() == 0; });
}

// However it ends, the player can use the screen.
Routine HomeScreenController::StartFlow() {
    Finally open([] { MainScreenController::EnableEvents(); });
    HomeNews news;
    if (auto& level = LevelModel::Instance().LevelFinishedArgs)
        news.level = std::make_shared<LevelFinishedArgs>(*level);
    if (news.IsWon())
        header->PrepareViewBeforeAnimation(*news.level);
    co_await Guard("home", ShowNews(news));
}

Routine HomeScreenController::ShowNews(HomeNews news) {
    MainScreenController::DisableEvents();
    co_await ShowSteps(HomeStep::WalkingPath, HomeStep::ZoveduzAdivev, news);
    co_await Seconds(0.3);
    co_await WaitForNoPopups();
    MainScreenController::DisableEvents();
    co_await ShowSteps(HomeStep::Collection, HomeStep::Collection, news);
    if (!news.level) {
        co_await Guard("welcome back", WelcomeBack());
        if (_isWelcomedBack) {
            co_await ShowSteps(HomeStep::TasksIntroduction, HomeStep::CollectionIntroductionTutorial, news);
            co_return;
        }
    }
    MainScreenController::DisableEvents();
    if (news.IsWon())
        co_await Guard("counting up", CountUp(news));
    co_await ShowSteps(HomeStep::CardsMastery, HomeStep::ZoveduzAdivevReward, news);
    MainScreenController::EnableEvents();
    co_await ShowSteps(HomeStep::TasksIntroduction, HomeStep::CollectionIntroductionTutorial, news);
    co_await WaitForPlayer();
    co_await NextFrame();
    co_await ShowSteps(HomeStep::TreasuryOffer, HomeStep::RateMyGame, news);
}

Routine HomeScreenController::ShowSteps(HomeStep first, HomeStep last, HomeNews news) {
    for (int step = static_cast<int>(first); step <= static_cast<int>(last); ++step)
        if (auto show = FindHomeStep(static_cast<HomeStep>(step)))
            co_await Guard(Compose("home: ", NameOf(static_cast<HomeStep>(step))), show(Ref<HomeScreenController>(*this), news));
}

Routine HomeScreenController::CountUp(HomeNews news) {
    co_await Seconds(0.4);
    if (news.level->Stars > 0) {
        header->PopStars(news.level->Stars);
        co_await Seconds(0.5);
    }
    if (news.level->EarnedCoins() > 0) {
        header->PopCoins(static_cast<int32_t>(news.level->EarnedCoins()));
        co_await Seconds(1.7);
    }
}

// Once a login: whoever comes home from a level that couldn't be played has had them.
Routine HomeScreenController::WelcomeBack() {
    auto gifts = WelcomeBackUtil::TakeGifts();
    if (gifts.empty())
        co_return;
    _isWelcomedBack = true;
    co_await EnableEventsAndWaitForNoPopups();
    RewardsPopup::Show(gifts, header, {.term = "welcome_back_title"});
    MainScreenController::EnableEvents();
    co_await NextFrame();
    co_await WaitForNoPopups();
    co_await NextFrame();
}
