#pragma once

#include "Features/Daily/DailyCoinsState.h"
#include "Model/BaseModel.h"
#include "Records/Daily/DailyCoinsStateMsg.h"
#include "Records/Rewards/Reward.h"
#include "Utility/Event.h"

// Gives the player free coins several times a day. Later on the same day, the player has to watch a video for them.
class DailyCoinsModel : public BaseModel<DailyCoinsModel> {
public:
    Event<> ModelUpdated{"daily coins"};

    bool IsEnabled() const;
    bool IsUnlocked() const;
    bool CanClaim() const;
    bool IsFirstOfTheDay() const { return Data<DailyCoinsState>().index == 0; }
    bool ShouldWatchAd() const { return Data<DailyCoinsState>().index >= _settings.adIndexStart; }
    int64_t NextClaimTimestamp() const;
    ::Reward Reward() const { return ::Reward::FromCoins(_settings.coinsAmount); }
    void Claim();

    void Initialize(const LoginResponse& loginResponse, UserData&) override;
    void ScheduleNotifications() override;
    void SaveState() override;

private:
    static int64_t Now();
    DailyCoinsStateMsg _settings;
};
