#pragma once

#include "Features/Guilds/GuildsData.h"
#include "GameMechanics/Data/RewardType.h"
#include "Players/Visit.h"

#include <map>
#include <random>
#include <string>

class World;
struct UserData;

// The simulated player of SaveTrial. Keeps its own account of what the wallet and the album must contain, and reports every difference.
class Player final : SimulatedPlayer {
public:
    // hasDoneEverything: the player has won the whole journey and furnished all rooms.
    Player(World& world, unsigned seed, bool hasDoneEverything)
        : SimulatedPlayer(seed),
          _world(world),
          _random(seed),
          _hasDoneEverything(hasDoneEverything) {
        teamBehaviour = _random() % 2 == 0 ? TeamBehaviour::CreatesTeam : TeamBehaviour::ChangesTeams;
    }

    void LogIn();
    void WaitForPurchases();  // waits until paid purchases are delivered, 50 frames at most
    void DoRandomAction();     // plays, collects or buys something at random
    void RunFrame();
    void ReportSavedReceipts();  // reports that the receipts are on the disk
    void Report(const char* what, int64_t number, const std::string& details = "") const;

private:
    using Purse = std::map<RewardType, int64_t>;

    static Purse Count(const UserData& data);
    static Purse CalculateWalletGain(const Rewards& rewards);  // returns what the rewards add to the wallet
    void Receive(const Rewards& gifts) override { Expect(gifts); }
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) override;
    void Await(std::string_view part, int64_t number) override;
    bool CanSpare(int64_t coins) const override { return _purse.at(RewardType::Coins) >= coins; }
    bool AgreesToPay(int64_t amount, RewardType currency) override;
    bool TryToBuy(std::string_view productId, StoreOrder order) override;
    bool TryToWatch(VideoAdsPlacement placement) override;
    void SubscribeToAlbum();
    void Expect(const Rewards& rewards);
    void Compare(const std::string& when);
    void ComparePayments() const;
    void CompareAlbum();
    bool HasOpenPurchases() const;

    bool HasSkippedAhead() const;
    void SkipAhead();  // gives a new player 90 won levels, or all levels and rooms if _hasDoneEverything is true
    void WinLevel();
    void OpenPack();
    void EarnPoints();
    std::string_view VisitHome();  // returns the name of the visit that found something to do
    void ExpectMail(const UserData& before);
    void ExpectTeam(UserData before);
    void ExpectDeals();
    void ExpectAlbum(const UserData& before);
    void OnPaid(const Rewards& rewards);

    World& _world;
    std::mt19937 _random;
    const bool _hasDoneEverything;
    Purse _purse;  // the wallet's expected contents
    int _paid = 0;
    std::vector<std::string> _receipts;  // gifts that must come only once, since the last ReportSavedReceipts()
    Rewards _albumGifts;  // for completed pictures, since the last Compare()
    int32_t _scraps = 0, _fullAlbums = 0;  // expected values: the album's scraps, and how often it was completed
    std::vector<GuildDeal> _deals;         // unsettled payments with team mates, at the last ExpectDeals()
};
