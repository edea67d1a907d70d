#pragma once

#include "JourneyPlayer.h"
#include "Records/VideoAds/VideoAdsPlacement.h"

#include <string_view>

// What somebody is like who comes back every day.
struct Habits {
    std::string_view name;
    double dollarsAWeek = 0;  // may be spent; what is left over is kept
    int slipsEvery = 2;
    int sittings = 3, levelsASitting = 3;
    int videosADay = 5;
};

// Comes back every day: takes what is free, furnishes the rooms, plays a few levels, and uses what helps where little is missing.
class DailyPlayer final : public JourneyPlayer {
public:
    struct Count {
        int tries = 0, wins = 0;
        int withoutLife = 0;  // sittings that ended for want of one
        int nearMisses = 0;   // levels lost with hardly a card left, because the coins for more were missing
        int videos = 0, pieces = 0;
        int albumPieces = 0;  // won; those for scraps don't count
        int treats = 0, familyChests = 0;
        double dollars = 0;
    };
    Count count;

    DailyPlayer(const Habits& habits, JourneyDevice& device, uint64_t seed);

    // Throws when something got lost overnight, or was given twice.
    void SpendDay(int64_t morning);

private:
    static constexpr int FewCards = 3, SomeCards = 6;  // left on the table

    std::vector<PowerUpLevelInfo> TakePowerUps() override;
    bool GetHelp(SolitaireEngine& engine) override;
    bool UseBooster(SolitaireEngine& engine);

    void Sit();
    void TakeDailyGifts();
    void FurnishRooms();
    void FollowTrail();
    void VisitMarket();
    void VisitFamily();
    void PlayCards();
    void FillAlbum();
    void LookAfterCups();
    bool HasLife();

    bool WatchVideo(VideoAdsPlacement placement);
    bool BuyBestOffer();
    bool Buy(std::string_view productId);
    void ComeBack(int64_t time);

    const Habits& _habits;
    JourneyDevice& _device;
    int _days = 0, _videosLeft = 0;
    double _dollars = 0;
    bool _hasWatchedInLevel = false, _hasDailyGift = false;
};
