#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Players/EventVisit.h"

#include <map>
#include <random>
#include <string>

class World;
struct UserData;

// Whoever plays on the device: wins levels, furnishes rooms, collects whatever there is, and buys. Counts along what must be in
// the purse, and says so when something else is there.
class Player final : EventGuest {
public:
    // Everything: the player has won the whole journey and furnished all rooms.
    Player(World& world, unsigned seed, bool hasDoneEverything)
        : EventGuest(seed),
          _world(world),
          _random(seed),
          _hasDoneEverything(hasDoneEverything) {}

    void LogIn();
    void Settle();  // waits for purchases that were paid, as long as that makes sense
    void Act();     // does something, all of it within a frame
    void Frame();
    void SayReceipts();  // once they are on the disk
    void Say(const char* what, int64_t number, const std::string& details = "") const;

private:
    using Purse = std::map<RewardType, int64_t>;
    using Progress = std::map<std::string, std::string>;

    static Purse Count(const UserData& data);
    static Progress Describe(const UserData& data);
    static Purse Weigh(const Rewards& rewards);  // what they bring
    void Receive(const Rewards& gifts) override { Expect(gifts); }
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) override;
    bool Pays(int64_t coins) override;
    bool Buys(std::string_view) override { return false; }  // it buys at any time
    bool Watches(VideoAdsPlacement placement) override;
    void Expect(const Rewards& rewards);
    void Compare(const char* when);
    void CompareProgress(const UserData& before) const;
    void ComparePayments() const;
    void CompareAlbum() const;
    bool HasOpenPurchases() const;

    bool HasComeFar() const;
    void ComeFar();  // at once
    void WinLevel();
    void Furnish();
    void Collect();
    void Buy();
    void OpenPack();
    void MeetMates();
    void BringPoints();
    void VisitEvents();
    void ExpectMail(const UserData& before);
    void ExpectTeam(UserData before);
    void ExpectAlbum(const UserData& before);
    void OnPaid(const Rewards& rewards);

    World& _world;
    std::mt19937 _random;
    const bool _hasDoneEverything;
    Purse _purse;  // that there must be
    int _paid = 0;
    std::vector<std::string> _receipts;  // for what must not come twice, since they were said
    Rewards _albumGifts;  // for full pictures, since the last look into the purse
};
