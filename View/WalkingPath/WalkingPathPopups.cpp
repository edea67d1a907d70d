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

static WalkingPathModel& Path() { return WalkingPathModel::Instance(); }  // the event Across the Pond

// After the delay, lets the object grow a little larger than it is (rise), and then shrink to its size (settle). All times are in seconds.
static Tween PopIn(SceneObject& object, float rise, float settle, float delay) {
    return TweenExtensions::DOFullScale(object, Vector3::All(1.05f), rise, settle, delay);
}

// ---- Invitation

Ref<JoinWalkingPathPopup> JoinWalkingPathPopup::Show() {
    auto popup = FromTemplate<JoinWalkingPathPopup>("UI/Popup/HomeScreen/WalkingPath/JoinWalkingPathPopup");
    Path().MarkAsShown();
    return popup;
}

void JoinWalkingPathPopup::OnStart() {
    _descriptionPosition = lblDescription->Object().AnchoredPosition();
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &JoinWalkingPathPopup::UpdateView);
    UpdateView();
}

// Invites the player to a run of the event, or shows how long it takes until the next run can begin.
void JoinWalkingPathPopup::UpdateView() {
    bool isJoining = _blockClose;  // shows the loading circle instead, until the server answers
    if (isJoining)
        return;

    bool canJoin = Path().CanJoin();
    if (!canJoin && !Path().IsWaitingLastEntryToFinish()) {
        Close();  // the event is over, or the player has joined meanwhile
        return;
    }

    constexpr float ButtonHeight = 90;
    loadingCircle->SetActive(false);
    btnStart->SetActive(canJoin);
    timerHolder->SetActive(!canJoin);
    lblDescription->Object().SetAnchoredPosition(_descriptionPosition - Vector2{0, canJoin ? 0 : ButtonHeight});
    if (canJoin) {
        auto stages = std::to_string(Path().TotalStages());
        lblDescription->SetText(StringExtensions::SwapPlaceholders(Words::Translate("WalkingPath/join_lbl_description"), {stages}));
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

// The player wants to take part. Shows a loading circle until the server has found other players. Without an answer, a notice says so.
Routine JoinWalkingPathPopup::JoinFlow() {
    _blockClose = true;
    Finally allowClosing([this] { _blockClose = false; });
    btnStart->SetActive(false);
    loadingCircle->SetActive(true);
    co_await Path().Join();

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

// The player has joined the event. Shows the prize, and how the other players gather.
void WalkingPathMatchmakingPopup::OnStart() {
    auto& settings = Path().State()->Settings;
    _totalPlayers = settings.totalPlayers;
    lblMainRewardPrize->SetText(ShopUtil::GetCoinAmountLabel(settings.mainReward.Amount));
    ShowCount(0);

    for (auto& hiddenObject : {rewardHolder, findingPlayersHolder, lblTapToContinue})
        hiddenObject->SetLocalScale(0);
    StartRoutine(ShowFoundPlayers());
}

// Looks like a search for other players: they appear one after the other, while a counter rises to the number of players in the event. Only
// some of them are shown. In fact, all players are already known.
Routine WalkingPathMatchmakingPopup::ShowFoundPlayers() {
    constexpr size_t MaxOtherPlayers = 24;
    auto titlePosition = titleHolder->LocalPosition();
    titleHolder->SetLocalPosition(titlePosition + Vector3{0, 2 * titleHolder->Size().y, 0});
    co_await Seconds(0.2);
    StartRoutine(DropTitle(titlePosition));
    PopIn(*rewardHolder, 0.3f, 0.1f, 0.2f);
    PopIn(*findingPlayersHolder, 0.3f, 0.1f, 0.4f);
    MoveMagnifier();
    co_await Seconds(0.5);

    auto& otherPlayers = Path().State()->RemainingUsers;
    std::vector<const User*> shownUsers;
    for (size_t i = 0; i < std::min(otherPlayers.size(), MaxOtherPlayers); ++i)
        shownUsers.push_back(&otherPlayers[i]);
    shownUsers.push_back(&UserModel::Instance().Me);
    playersHolder->Initialize(shownUsers);

    auto walkers = playersHolder->GetPlayers();  // from back to front
    for (auto& walker : walkers)
        walker->Object().SetLocalScale(0);
    std::reverse(walkers.begin(), walkers.end());  // slot 0 is in front
    for (size_t slot = 0; slot < walkers.size(); ++slot) {
        auto scale = Vector3::All(playersHolder->GetScale(static_cast<int>(slot)));
        TweenExtensions::DoFullScale(walkers[slot]->Object(), scale * 1.1f, scale, 0.2f, 0.1f);
        constexpr int CountedPerPlayer = 4;  // the event has about a hundred players, four times as many as are shown
        ShowCount(std::min(CountedPerPlayer * static_cast<int>(slot) + 1, _totalPlayers));
        AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_pop");
        co_await Seconds(0.05);
    }

    ShowCount(_totalPlayers);
    TweenExtensions::DOFullScale(lblPlayersCnt->Object(), Vector3::All(1.1f), 0.2f, 0.1f);
    co_await Seconds(1);
    PopIn(*lblTapToContinue, 0.2f, 0.1f, 0);
    _canClose = true;
}

// The title drops in from above, bounces and swings once.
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
    Tween::LocalPath(imgMagnifier, std::move(corners), 4, /*closed=*/true).Ease(Ease::Linear).Loop(-1);
}

void WalkingPathMatchmakingPopup::ShowCount(int count) { lblPlayersCnt->SetText(Compose(count, " / ", _totalPlayers)); }

void WalkingPathMatchmakingPopup::OnClick() {
    if (!_canClose)
        return;

    _canClose = false;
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

// The player has crossed the pond and already owns the prize. But the coin counter of this popup leaves it out until it flies there.
void WalkingPathRewardsPopup::OnStart() {
    myHeader->Object().Get<CanvasGroup>()->SetVisible(false);
    _held = myHeader->HoldBack({_reward});
    if (auto home = MainScreenController::Instance) {  // leave out amounts that are still flying on the home screen
        auto& homeHeader = *home->homeScreen->header;
        auto flyingCoins = homeHeader.coinEffectController->itemDisplayer->HeldBack();
        _heldAtHome.push_back(myHeader->coinEffectController->itemDisplayer->HoldBack(flyingCoins));
        auto flyingStars = homeHeader.starEffectController->itemDisplayer->HeldBack();
        _heldAtHome.push_back(myHeader->starEffectController->itemDisplayer->HoldBack(flyingStars));
    }

    myUserProfile->SetUser(UserModel::Instance().Me);
    if (_otherWinners.empty())
        lblOtherWinners->SetText(Words::Translate("WalkingPath/only_winner"));
    else if (_otherWinners.size() == 1)
        lblOtherWinners->SetText(Words::Translate("WalkingPath/two_winners"));
    else
        lblOtherWinners->SetText(
            StringExtensions::SwapPlaceholders(Words::Translate("WalkingPath/other_winners"), {std::to_string(_otherWinners.size())}));

    bannerHolder->SetLocalScale(0);
    rewardHolder->SetLocalScale(0);
    lblYouWin->Object().SetLocalScale(0);
    myUserProfile->Object().SetLocalScale(0);
    lblOtherWinners->Object().SetLocalScale(0);
    lblClaim->Object().SetLocalScale(0);
    StartRoutine(Celebrate());
}

// Shows the player's share of the prize, and then some of the other winners. After that, a tap collects the prize.
Routine WalkingPathRewardsPopup::Celebrate() {
    constexpr size_t MaxShownWinners = 6;
    Finally allowTap([this] { _canTap = true; });
    title->PlayAnimation();
    AudioManager::Instance().PlaySfx("LiveEvents/WalkingPath/walking_path_success");
    PopIn(*bannerHolder, 0.4f, 0.1f, 0.2f);
    PopIn(lblYouWin->Object(), 0.4f, 0.1f, 0.65f);
    PopIn(myUserProfile->Object(), 0.4f, 0.2f, 1.6f);

    auto reward = RewardRenderer::Make(_reward, rewardHolder);
    reward->Object().SetSize(rewardHolder->Size());
    reward->PrepareForAnimation();
    co_await PopIn(*rewardHolder, 0.4f, 0.1f, 1);
    StartRoutine(reward->StartAnimation());
    co_await Seconds(1);

    co_await PopIn(lblOtherWinners->Object(), 0.4f, 0.2f, 0);
    for (size_t i = 0; i < std::min(_otherWinners.size(), MaxShownWinners); ++i) {
        auto walker = SceneObject::FromTemplate("UI/Popup/HomeScreen/WalkingPath/PathWalker", otherWinnersHolder)->Get<PathWalker>();
        walker->SetUser(_otherWinners[i]);
        walker->Object().SetLocalScale(0);
        PopIn(walker->Object(), 0.4f, 0.1f, 0);
        co_await Seconds(0.15);
    }
    co_await Seconds(0.3);
    co_await PopIn(lblClaim->Object(), 0.3f, 0.1f, 0);
}

void WalkingPathRewardsPopup::OnTap() {
    if (!_canTap)
        return;

    _canTap = false;
    StartRoutine(HandOverRewards());
}

// The player already owns the prize. Coins still fly to the counter at the top; for any other prize, the popup just closes.
Routine WalkingPathRewardsPopup::HandOverRewards() {
    if (_reward.RewardType != RewardType::Coins) {
        Close();
        co_return;
    }

    auto shrink = [](SceneObject& object) {
        auto shrinking = Tween::Sequence();
        shrinking.Append(Tween::Scale(object, 1.05f, 0.1f));
        shrinking.Append(Tween::Scale(object, 0, 0.4f));
    };
    TweenExtensions::DoGroupFade(myHeader->Object().Get<CanvasGroup>(), 1, 0.4f);
    title->Fade(0, 0.3f);  // makes room for the header
    shrink(lblYouWin->Object());
    shrink(*rewardHolder);
    co_await Seconds(0.5);

    myHeader->PopCoins(std::move(_held.coins));
    co_await Seconds(2);
    Close();
}
