#pragma once

#include "Features/BalloonHunt/BalloonHuntState.h"
#include "Model/LiveEvents/EventModel.h"
#include "Utility/Event.h"

// An event in which the player pops balloons. Each pop costs coins and gives one of the gifts that are shown above the balloons. When all
// gifts are found, the player gets a new board, with new balloons and gifts.
class BalloonHuntModel final : public BaseModel<BalloonHuntModel, EventModel<BalloonHuntState>> {
public:
    static constexpr int32_t Balloons = 10;  // number of balloons on the screen; a board can't have more gifts

    Event<> ModelUpdated{"balloon hunt updated"};

    bool IsMaxCompleted() const { return HasEvent() && State()->NumCompleted >= State()->settings->maxCompletions; }
    bool IsActive() const override { return EventModel::IsActive() && !IsMaxCompleted(); }
    bool ShouldStartNewTemplate() const { return HasEvent() && !IsFinished() && !IsMaxCompleted() && !State()->HasGifts(); }

    bool CanBuyPop() const { return HasEvent() && !IsFinished() && !State()->PopUnlocked && State()->HasGifts(); }
    int32_t PopPrice() const;
    bool IsClaimed(int32_t rewardId) const;
    bool IsBalloonClaimed(int32_t balloonId) const;

    void OnShow();
    bool BuyPop();  // returns false if there is nothing to buy or if the coins are missing
    // Pops a balloon, gives the player a gift, and returns this gift. Returns nothing if no pop is paid for.
    std::optional<Reward> Pop(int32_t balloonId);
    void StartNewTemplate();

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs&) override { RefundUnusedPop(); }
    void SaveState() override;

    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    void RefundUnusedPop();
};
