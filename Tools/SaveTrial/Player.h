#pragma once

#include "Features/Guilds/GuildsData.h"
#include "GameMechanics/Data/RewardType.h"
#include "Players/Visit.h"

#include <map>
#include <random>
#include <string>

class World;
struct PuzzleCollectionState;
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
    using Amounts = std::map<RewardType, int64_t>;

    static Amounts CountItems(const UserData& data);
    static Amounts CalculateWalletGain(const Rewards& rewards);  // returns what the rewards add to the wallet
    void Receive(const Rewards& gifts) override { ExpectInWallet(gifts); }
    void Receive(std::string_view part, int64_t event, int64_t number, const Rewards& gifts) override;
    void Await(std::string_view part, int64_t number) override;
    bool CanSpare(int64_t coins) const override { return _expectedWallet.at(RewardType::Coins) >= coins; }
    bool AgreesToPay(int64_t amount, RewardType currency) override;
    bool TryToBuy(std::string_view productId, StoreOrder order) override;
    bool TryToWatch(VideoAdsPlacement placement) override;
    void SubscribeToAlbum();
    void ExpectInWallet(const Rewards& rewards);
    void Compare(const std::string& when);
    void ComparePayments() const;
    void CompareAlbum();
    void CompareAlbumCompletions(const PuzzleCollectionState& album);
    bool HasOpenPurchases() const;

    bool HasSkippedFirstLevels() const;
    void SkipFirstLevels();
    void WinLevel();
    void OpenPack();
    void EarnPoints();
    std::string_view VisitHome();  // returns the name of the visit that found something to do
    void ExpectMail(const UserData& before);
    void ExpectTeam(UserData before);
    void ExpectDeals();
    void ExpectAlbum(const UserData& before);
    void OnRewardsDelivered(const Rewards& rewards);

    World& _world;
    std::mt19937 _random;
    const bool _hasDoneEverything;
    Amounts _expectedWallet;  // the wallet's expected contents
    bool _hasDeliveredRewards = false;  // purchases or gifts of a team's chest have arrived since the start of the game
    std::vector<std::string> _receipts;  // gifts that must come only once, since the last ReportSavedReceipts()
    Rewards _albumGifts;  // for completed pictures, since the last Compare()
    int32_t _expectedShards = 0;       // scraps that the album must have
    int32_t _albumCompletions = 0;     // how often the player has completed the album, at the last Compare()
    std::vector<GuildDeal> _previousDeals;  // payments with team mates that the server hadn't confirmed at the last ExpectDeals()
};
