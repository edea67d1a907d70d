#pragma once

#include "Engine/Text/Label.h"
#include "GameMechanics/Data/RewardType.h"

// Shows a reward that the player gets in every level for a limited time, such as an extra card, and the remaining time.
class StartLevelActiveRewardRenderer : public Component {
public:
    Ref<Label> lblTime;

    bool IsActive() const;
    void UpdateTime();
    void OnClick();

protected:
    virtual int64_t GetEndTimestamp() const = 0;
    virtual const char* Explanation() const { return "active_booster_tooltip"; }
};

class BoosterActiveRewardRenderer : public StartLevelActiveRewardRenderer {
public:
    RewardType booster = RewardType::None;

private:
    int64_t GetEndTimestamp() const override;
};

class UndoActiveRewardRenderer : public StartLevelActiveRewardRenderer {
    int64_t GetEndTimestamp() const override;
};

class WildcardActiveRewardRenderer : public StartLevelActiveRewardRenderer {
    int64_t GetEndTimestamp() const override;
};

class StartExtraCardActiveRewardRenderer : public StartLevelActiveRewardRenderer {
    int64_t GetEndTimestamp() const override;
    const char* Explanation() const override { return "start_extra_card_booster"; }
};
