#pragma once

#include "Features/Guilds/GuildsData.h"
#include "GameMechanics/Data/RewardType.h"
#include "Players/Visit.h"

#include <map>
#include <random>
#include <string>

class World;
struct UserData;

// Whoever plays on the device. Counts along what must be in the purse, and says so when something else is there.
class Player final : Guest {
public:
    // Everything: the player has won the whole journey and furnished all rooms.
    Player(World& world, unsigned seed, bool hasDoneEverything)
        : Guest(seed),
          _world(world),
          _random(seed),
          _hasDoneEverything(hasDoneEverything) {
        company = _random() % 2 == 0 ? Company::Founds : Company::Wanders;
    }

    void LogIn();
    void Settle();  // waits for purchases that were paid, as long as that makes sense
    void Act();     // does something, all of it within a frame
    void Frame();
    void SayReceipts();  // once they are on the disk
    void Say(const char* what, int64_t number, const std::string& details = "") const;

private:
    using Purse = std::map<RewardType, int64_t>;

    static Purse Count(const UserData& data);
    static Purse Weigh(const Rewards& rewards);  // what they bring
    void Receive(const Rewards& gifts) override { Expect(gifts); }
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) override;
    void Await(std::string_view part, int64_t number) override;
    bool CanSpare(int64_t coins) const override { return _purse.at(RewardType::Coins) >= coins; }
    bool Pays(int64_t amount, RewardType currency) override;
    bool Buys(std::string_view productId, StoreOrder order) override;
    bool Watches(VideoAdsPlacement placement) override;
    void Expect(const Rewards& rewards);
    void Compare(const std::string& when);
    void ComparePayments() const;
    void CompareAlbum();
    bool HasOpenPurchases() const;

    bool HasComeFar() const;
    void ComeFar();  // at once
    void WinLevel();
    void OpenPack();
    void BringPoints();
    std::string_view VisitHome();  // and says where there was something to do
    void ExpectMail(const UserData& before);
    void ExpectTeam(UserData before);
    void ExpectDeals();
    void ExpectAlbum(const UserData& before);
    void OnPaid(const Rewards& rewards);

    World& _world;
    std::mt19937 _random;
    const bool _hasDoneEverything;
    Purse _purse;  // that there must be
    int _paid = 0;
    std::vector<std::string> _receipts;  // for what must not come twice, since they were said
    Rewards _albumGifts;  // for full pictures, since the last look into the purse
    int32_t _scraps = 0, _fullAlbums = 0;  // that there must be
    std::vector<GuildDeal> _deals;         // with mates, at the last look
};
