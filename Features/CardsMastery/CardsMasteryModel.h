#pragma once

#include "Features/CardsMastery/CardMastery.h"
#include "Model/LiveEvents/EventModel.h"
#include "Model/LiveEvents/IMiniGame.h"

// The event Favorite Color. For some days, cards of one colour give points, which bring the player one gift after the other.
class CardsMasteryModel final : public BaseModel<CardsMasteryModel, EventModel<CardMastery>>, public IMiniGame {
public:
    bool IsActive() const override { return EventModel::IsActive() && State()->NextMilestone(); }
    CardColor TargetColor() const { return HasEvent() ? State()->settings->targetColor : CardColor::Red; }

    // Saved on this device, not in the player's document.
    static bool ShownFirstTime();
    static void SetShownFirstTime();

    // Adds points, which the home screen will show.
    void AddPoints(int32_t points);

    // What the home screen has to show.
    struct News {
        int32_t points = 0, multiplier = 1;
        Rewards gifts;  // of all steps that were reached
    };
    // Gives the player the gifts of all reached steps, and returns them. If the player has a bonus that multiplies points, first applies
    // it to the new points.
    News ClaimReachedGifts();

    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

    int64_t GetEndTimestamp() const override { return State()->endTimestamp; }
    std::string GetCurrencySpriteName() const override { return GetCardMasteryTargetCard(TargetColor()); }
    int GetCurrentPoints() const override { return State()->currentProgress.CurrentPoints; }
    int GetNextMilestonePoints() const override;
    std::vector<MiniGameMilestone> GetMilestonesList() const override;
    int GetCurrentRewardIndex() const override { return State()->currentProgress.CurrentRewardIndex; }
    std::string GetMilestoneChestImage(int) const override { return ""; }  // no chest, because each milestone has a single gift
    MiniGameMilestone GetCurrentMilestone() const override;
    std::string GetTitle() const override;
    bool ForceShowExactOneReward() const override { return true; }

    void OnSyncResponse(const LiveEventSyncResponse& response) override;
};
