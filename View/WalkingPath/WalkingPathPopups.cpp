#include "View/WalkingPath/WalkingPathPopups.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/WalkingPath/WalkingPathModel.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/User/UserModel.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/User/UserProfileComponent.h"
#include "View/WalkingPath/WalkingPathPoint.h"
#include "View/WalkingPath/WalkingPathPopup.h"

#include <algorithm>

COMPONENT(JoinWalkingPathPopup, Popup, lblDescription, lblTimer, timerHolder, btnStart, loadingCircle, OnBtnStartClicked)
COMPONENT(WalkingPathMatchmakingPopup, Popup, titleHolder, rewardHolder, findingPlayersHolder, lblTapToContinue, imgMagnifier,
          lblMainRewardPrize, lblPlayersCnt, playersHolder, magnifierPoints, OnClick)
COMPONENT(WalkingPathRewardsPopup, Popup, myHeader, title, bannerHolder, rewardHolder, otherWinnersHolder, lblYouWin, lblOtherWinners,
          lblClaim, lblGrandPrize, myUserProfile, OnTap)

static WalkingPathModel& Path() { return WalkingPathModel::Instance(); }

static Tween PopUp(SceneObject& object, float rise, float settle, float delay) {
    return TweenExtensions::DOFullScale(object, Vector3::All(1.05f), rise, settle, delay);
}

// ---- Invitation

Ref<JoinWalkingPathPopup> JoinWalkingPathPopup::Show() {
    auto popup = FromTemplate<JoinWalkingPathPopup>("UI/Popup/HomeScreen/WalkingPath/JoinWalkingPathPopup");
    Path().MarkAsShown();
    return popup;
}

void JoinWalkingPathPopup::OnStart() {
    _place = lblDescription->Object().AnchoredPosition();
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &JoinWalkingPathPopup::UpdateView);
    UpdateView();
}

void JoinWalkingPathPopup::UpdateView() {
    if (_blockClose)
        return;
    constexpr float RoomOfButton = 90;
    bool canJoin = Path().CanJoin();
    if (!canJoin && !Path().IsWaitingLastEntryToFinish())
        return Close();  // the event is over, or the player has joined meanwhile
    loadingCircle->SetActive(false);
    btnStart->SetActive(canJoin);
    timerHolder->SetActive(!canJoin);
    lblDescription->Object().SetAnchoredPosition(_place - Vector2{0, canJoin ? 0 : RoomOfButton});
    if (canJoin) {
        lblDescription->SetText(StringExtensions::SwapPlaceholders(Words::Translate("WalkingPath/join_lbl_description"),
                                                                   {std::to_string(Path().TotalStages())}));
        return;
    }
    lblDescription->SetText(Words::Translate(Path().State()->Won ? "WalkingPath/join_popup_won_desc" : "WalkingPath/join_popup_fail_desc"));
    lblTimer->SetText(TimeUtil::GetRemainingTimeNumberString(Path().State()->AvailableFrom()));
}

void JoinWalkingPathPopup::Close() {
    if (!_blockClose)
        Popup::Close();
}

void JoinWalkingPathPopup::OnBtnStartClicked() {
    if (Path().CanJoin() && !_blockClose)
        StartRoutine(JoinFlow());
}

Routine JoinWalkingPathPopup::JoinFlow() {
    _blockClose = true;
    Finally unlock([this] { _blockClose = false; });
    btnStart->SetActive(false);
    loadingCircle->SetActive(true);
    auto joining = Path().Join();
    co_await Until([joining] { return !joining.IsRunning(); });
    _blockClose = false;
    Close();
    if (Path().IsJoined())
        WalkingPathMatchmakingPopup::Show();
    else if (Path().CanJoin())
        Toast::ShowNoAnswer();
}

// ---- Other players

Ref<WalkingPathMatchmakingPopup> WalkingPathMatchmakingPopup::Show() {
    return FromTemplate<WalkingPathMatchmakingPopup>("UI/Popup/HomeScreen/WalkingPath/WalkingPathMatchmakingPopup");
}

void WalkingPathMatchmakingPopup::OnStart() {
    auto& settings = Path().State()->Settings;
    _totalPlayers = settings.totalPlayers;
    lblMainRewardPrize->SetText(ShopUtil::GetCoinAmountLabel(settings.mainReward.Amount));
    ShowCount(0);
    for (auto& hidden : {rewardHolder, findingPlayersHolder, lblTapToContinue})
        hidden->SetLocalScale(0);
    StartRoutine(Gather());
}

Routine WalkingPathMatchmakingPopup::Gather() {
    constexpr size_t Others = 24;
    auto place = titleHolder->LocalPosition();
    titleHolder->SetLocalPosition(place + Vector3{0, 2 * titleHolder->Size().y, 0});
    co_await Seconds(0.2);
    StartRoutine(DropTitle(place));
    PopUp(*rewardHolder, 0.3f, 0.1f, 0.2f);
    PopUp(*findingPlayersHolder, 0.3f, 0.1f, 0.4f);
    MoveMagnifier();
    co_await Seconds(0.5);

    auto& found = Path().State()->RemainingUsers;
    std::vector<const User*> shown;
    for (size_t i = 0; i < std::min(found.size(), Others); ++i)
        shown.push_back(&found[i]);
    shown.push_back(&UserModel::Instance().Me);
    playersHolder->Initialize(shown);
    auto walkers = playersHolder->GetPlayers();
    for (auto& walker : walkers)
        walker->Object().SetLocalScale(0);
    for (int slot = 0; slot < static_cast<int>(walkers.size()); ++slot) {
        auto size = Vector3::All(playersHolder->GetScale(slot));
        TweenExtensions::DoFullScale(walkers[walkers.size() - 1 - static_cast<size_t>(slot)]->Object(), size * 1.1f, size, 0.2f, 0.1f);
        ShowCount(std::min(4 * slot + 1, _totalPlayers));
        AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_pop");
        co_await Seconds(0.05);
    }
    ShowCount(_totalPlayers);
    TweenExtensions::DOFullScale(lblPlayersCnt->Object(), Vector3::All(1.1f), 0.2f, 0.1f);
    co_await Seconds(1);
    PopUp(*lblTapToContinue, 0.2f, 0.1f, 0);
    _canClose = true;
}

Routine WalkingPathMatchmakingPopup::DropTitle(Vector3 place) {
    co_await Tween::LocalMove(titleHolder, place, 0.3f);
    co_await Tween::LocalMove(titleHolder, place + Vector3{0, 10, 0}, 0.1f);
    co_await Tween::LocalMove(titleHolder, place, 0.1f);
    for (auto [angle, time] : {std::pair(1.0f, 0.1f), {-1.0f, 0.2f}, {0.0f, 0.1f}})
        co_await Tween::LocalRotate(titleHolder, {0, 0, angle}, time).Ease(Ease::Linear);
}

void WalkingPathMatchmakingPopup::MoveMagnifier() {
    std::vector<Vector3> corners;
    for (auto& point : magnifierPoints)
        corners.push_back(point->LocalPosition());
    Tween::LocalPath(imgMagnifier, std::move(corners), 4, true).Ease(Ease::Linear).Loop(-1);
}

void WalkingPathMatchmakingPopup::ShowCount(int count) { lblPlayersCnt->SetText(Compose(count, " / ", _totalPlayers)); }

void WalkingPathMatchmakingPopup::OnClick() {
    if (!std::exchange(_canClose, false))
        return;
    Close();
    WalkingPathPopup::Show();
}

// ---- Prize

Ref<WalkingPathRewardsPopup> WalkingPathRewardsPopup::Show(const Reward& mainReward, const Reward& reward,
                                                           const std::vector<User>& otherWinners) {
    auto popup = FromTemplate<WalkingPathRewardsPopup>("UI/Popup/HomeScreen/WalkingPath/WalkingPathRewardsPopup");
    popup->_reward = reward;
    popup->_otherWinners = otherWinners;
    popup->lblGrandPrize->SetText(ShopUtil::GetCoinAmountLabel(mainReward.Amount));
    return popup;
}

void WalkingPathRewardsPopup::OnStart() {
    myHeader->Object().Get<CanvasGroup>()->SetSeen(false);
    _held = myHeader->HoldBack({_reward});
    if (auto home = MainScreenController::Instance)  // leave out amounts that are still flying on the home screen
        for (auto effect : {&RewardHeader::coinEffectController, &RewardHeader::starEffectController})
            _heldAtHome.push_back(
                ((*myHeader).*effect)->itemDisplayer->HoldBack(((*home->homeScreen->header).*effect)->itemDisplayer->HeldBack()));
    myUserProfile->SetUser(UserModel::Instance().Me);
    auto others = static_cast<int>(_otherWinners.size());
    lblOtherWinners->SetText(
        others == 0   ? Words::Translate("WalkingPath/only_winner")
        : others == 1 ? Words::Translate("WalkingPath/two_winners")
                      : StringExtensions::SwapPlaceholders(Words::Translate("WalkingPath/other_winners"), {std::to_string(others)}));
    for (auto* hidden :
         {&*bannerHolder, &*rewardHolder, &lblYouWin->Object(), &myUserProfile->Object(), &lblOtherWinners->Object(), &lblClaim->Object()})
        hidden->SetLocalScale(0);
    StartRoutine(Celebrate());
}

Routine WalkingPathRewardsPopup::Celebrate() {
    constexpr size_t Faces = 6;
    Finally ready([this] { _canTap = true; });
    title->PlayAnimation();
    AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_success");
    PopUp(*bannerHolder, 0.4f, 0.1f, 0.2f);
    PopUp(lblYouWin->Object(), 0.4f, 0.1f, 0.65f);
    PopUp(myUserProfile->Object(), 0.4f, 0.2f, 1.6f);
    auto cell = RewardRenderer::Make(_reward, rewardHolder);
    cell->Object().SetSize(rewardHolder->Size());
    cell->PrepareForAnimation();
    co_await PopUp(*rewardHolder, 0.4f, 0.1f, 1);
    StartRoutine([cell]() -> Routine { co_await cell->StartAnimation(); });
    co_await Seconds(1);
    co_await PopUp(lblOtherWinners->Object(), 0.4f, 0.2f, 0);
    for (size_t i = 0; i < std::min(_otherWinners.size(), Faces); ++i) {
        auto walker = SceneObject::FromTemplate("UI/Popup/HomeScreen/WalkingPath/PathWalker", otherWinnersHolder)->Get<PathWalker>();
        walker->SetUser(_otherWinners[i]);
        walker->Object().SetLocalScale(0);
        PopUp(walker->Object(), 0.4f, 0.1f, 0);
        co_await Seconds(0.15);
    }
    co_await Seconds(0.3);
    co_await PopUp(lblClaim->Object(), 0.3f, 0.1f, 0);
}

void WalkingPathRewardsPopup::OnTap() {
    if (std::exchange(_canTap, false))
        StartRoutine(HandOver());
}

Routine WalkingPathRewardsPopup::HandOver() {
    if (_reward.RewardType == RewardType::Coins) {
        auto group = myHeader->Object().Get<CanvasGroup>();
        TweenExtensions::DoGroupFade(group, 1, 0.4f);
        title->Fade(0, 0.3f);  // makes room for the header
        for (auto* shrinking : {&lblYouWin->Object(), &*rewardHolder}) {
            auto sequence = Tween::Sequence();
            sequence.Append(Tween::Scale(*shrinking, 1.05f, 0.1f));
            sequence.Append(Tween::Scale(*shrinking, 0, 0.4f));
        }
        co_await Seconds(0.5);
        myHeader->PopCoins(std::move(_held.coins));
        co_await Seconds(2);
    }
    Close();
}
