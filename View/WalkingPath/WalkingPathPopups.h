#pragma once

#include "Engine/Text/FancyTitle.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "View/Home/ApplicationHeader.h"
#include "View/Popup/Popup.h"

class UserProfileComponent;
class WalkingPathPoint;

// Invites the player to a run of the event Across the Pond. After a run, tells when the next one can begin.
class JoinWalkingPathPopup : public Popup {
public:
    Ref<Label> lblDescription, lblTimer;
    Ref<SceneObject> timerHolder, btnStart, loadingCircle;

    static Ref<JoinWalkingPathPopup> Show();
    void Close() override;  // does nothing while it waits for the server

private:
    void OnStart() override;
    void UpdateView();
    void OnBtnStartClicked();
    Routine JoinFlow();

    bool _blockClose = false;
    Vector2 _descriptionPosition;  // above the button
};

// Shows how other players gather around the player, who has joined the event Across the Pond.
class WalkingPathMatchmakingPopup : public Popup {
public:
    Ref<SceneObject> titleHolder, rewardHolder, findingPlayersHolder, lblTapToContinue, imgMagnifier;
    Ref<Label> lblMainRewardPrize, lblPlayersCnt;
    Ref<WalkingPathPoint> playersHolder;
    std::vector<Ref<SceneObject>> magnifierPoints;  // the corners of the path along which imgMagnifier moves

    static Ref<WalkingPathMatchmakingPopup> Show();

private:
    void OnStart() override;
    Routine ShowFoundPlayers();
    Routine DropTitle(Vector3 place);
    void MoveMagnifier();
    void ShowCount(int count);
    void OnClick();

    int _totalPlayers = 0;
    bool _canClose = false;
};

// Shows the player's share of the prize, and the other winners. The player already has the prize.
class WalkingPathRewardsPopup : public Popup {
public:
    Ref<ApplicationHeader> myHeader;
    Ref<FancyTitle> title;
    Ref<SceneObject> bannerHolder, rewardHolder, otherWinnersHolder;
    Ref<Label> lblYouWin, lblOtherWinners, lblClaim, lblGrandPrize;
    Ref<UserProfileComponent> myUserProfile;

    static Ref<WalkingPathRewardsPopup> Show(const Reward& mainReward, const Reward& reward, const std::vector<User>& otherWinners);

private:
    void OnStart() override;
    Routine Celebrate();
    Routine HandOverRewards();
    void OnTap();

    Reward _reward;
    HeldGifts _held;
    std::vector<HeldAmount> _heldAtHome;
    std::vector<User> _otherWinners;
    bool _canTap = false;
};
