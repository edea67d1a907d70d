#pragma once

#include "HomePlayer.h"
#include "JourneyPlayer.h"
#include "Utility/Time/DateTime.h"

#include <optional>
#include <string_view>

// What somebody is like who comes back.
struct Habits {
    std::string_view name;
    double dollarsAWeek = 0;  // may be spent; what is left over is kept
    int slipsEvery = 2;
    int sittings = 3, levelsASitting = 3;
    int videosADay = 5;
    Company company = Company::Joins;
    bool hasTablet = false;  // and takes it up as often as the phone
};

// Comes back every day: takes what is free, furnishes the rooms, plays a few levels, and uses what helps where little is missing.
class DailyPlayer final : public JourneyPlayer {
public:
    struct Count {
        int tries = 0, wins = 0;
        int withoutLife = 0;  // sittings that ended for want of one
        int nearMisses = 0;   // levels lost with hardly a card left, because the coins for more were missing
    };
    Count count;

    DailyPlayer(const Habits& habits, JourneyDevice& device, uint64_t seed);

    Allowance& Spent() { return _allowance; }
    const HomePlayer& AtHome() const { return _home; }
    bool HasTablet() const { return _habits.hasTablet; }

    void SpendDay(int64_t morning);  // throws when something of it was given twice

private:
    static constexpr int FewCards = 3, SomeCards = 6;  // left on the table

    std::vector<PowerUpLevelInfo> TakePowerUps() override;
    bool GetHelp(SolitaireEngine& engine) override;
    bool UseBooster(SolitaireEngine& engine);

    void Visit(int64_t time);
    void CheckDayOfGift(int gifts);
    void PlayLevels();
    bool HasLife();

    void ComeBack(int64_t time);

    const Habits& _habits;
    JourneyDevice& _device;
    Allowance _allowance;
    HomePlayer _home;
    FreeRandom _mood;
    std::optional<DateTime> _dayOfGift;
    int _levelsLeft = 0;  // in this sitting
    bool _hasWatchedInLevel = false;
};
