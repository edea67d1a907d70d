#include "Features/Guilds/GuildsModel.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Players/Visit.h"
#include "Settings/GuildSettings.h"

// Founds a team, or joins one that the server chooses.
static void LookForTeam(SimulatedPlayer& player) {
    auto& guilds = GuildsModel::Instance();
    if (player.teamBehaviour == TeamBehaviour::CreatesTeam && player.CanSpare(GuildSettings::Instance().creationPrice))
        guilds.CreateGuild({.name = "Night Shift", .guildType = GuildType::Public, .logo = "emblem_1"});
    else
        guilds.AutoJoinGuild();
}

// Helps a member who has asked for it, or takes a member's gift. Returns false if the message offers neither.
static bool RespondTo(SimulatedPlayer& player, const GuildsModel::Message& message) {
    auto& guilds = GuildsModel::Instance();
    if (guilds.CanHelp(*message)) {
        bool isLife = message->donationMessage.has_value();
        if (isLife) {
            player.Await("help", message->id);  // lets the tool Journey check that the server counts each life; it doesn't check shards
            guilds.DonateLife(message);
        } else {
            guilds.DonateShard(message);
        }
        auto coins = isLife ? GuildSettings::Instance().coinsPerDonation : AlbumGifts::Now().coinsPerShardDonation;
        player.Receive({Reward::FromCoins(coins)});  // only reports the coins, which the player already has
        return true;
    }

    if (!message->battlePassMessage || !message->battlePassMessage->CanClaim(UserModel::UserId()))
        return false;
    player.Await("gift of a mate", message->id);  // lets the tools check the coins, which only come when the server has answered
    guilds.ClaimBattlePassGift(message);
    return true;
}

// Takes part in a team. Returns true if the player has responded to a message of the chat, because there may be more of them. All other
// actions must wait for the server.
static bool MeetMates(SimulatedPlayer& player) {
    constexpr int VisitsPerTeam = 150;
    auto& guilds = GuildsModel::Instance();
    auto& wallet = WalletModel::Instance();
    if (player.teamBehaviour == TeamBehaviour::Alone || !guilds.IsUnlocked() || guilds.IsChangingGuild())
        return false;

    if (!guilds.MyGuild()) {
        LookForTeam(player);
        return false;
    }
    if (player.teamBehaviour == TeamBehaviour::ChangesTeams && player.random.Range(0, VisitsPerTeam) == 0) {
        guilds.LeaveGuild();
        return false;
    }

    auto messages = guilds.Messages();  // a copy, because a response may change the list
    for (auto& message : messages)
        if (RespondTo(player, message))
            return true;

    if (guilds.CanMakeDonationRequest())
        guilds.CreateDonationRequest();
    if (AlbumGifts::Now().canBeUsed && guilds.IsShardRequestTimeAvailable())
        guilds.CreateCollectionDonationRequest();
    if (!wallet.FullLives() && !wallet.Wallet().FreeLives.empty())
        wallet.ClamFreeLives();
    guilds.FetchMessages();
    return false;
}

VISIT(Team, MeetMates)
