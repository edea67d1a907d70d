#include "Purse.h"

#include "Features/Daily/DailyBonusModel.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Features/MomsGift/MomsGiftModel.h"
#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"

#include <cstdio>

namespace {
constexpr int64_t Minute = JourneyPlayer::Minute, Day = 24 * 60 * Minute;

const WalletData& Wallet() { return WalletModel::Instance().Wallet(); }

std::string Document() { return ToJson(*UserStateModel::Instance().Data, {.omitDefaults = true}); }

void PrintHead() {
    std::printf("%5s %5s %-10s %-7s %7s %6s %5s %5s %5s %5s %5s %9s %6s\n", "level", "file", "difficulty", "", "coins", "stars", "lives",
                "undo", "wild", "cards", "gift", "win rate", "worth");
}

void PrintWallet(int level, int file, std::string_view difficulty, const char* result) {
    auto& wallet = Wallet();
    auto number = [](int64_t value) { return static_cast<long long>(value); };
    std::printf("%5d %5d %-10s %-7s %7lld %6lld %5lld %5lld %5lld %5lld %5d %8.0f%% %5.2f$\n", level, file, std::string(difficulty).c_str(),
                result, number(wallet.Coins.Amount), number(wallet.Stars.Amount), number(wallet.Lives.Amount),
                number(wallet.UndoWallet.Amount), number(wallet.WildcardWallet.Amount), number(wallet.ExtraMoves.Amount),
                MomsGiftModel::Instance().CurrentValue(),
                static_cast<double>(UserStateModel::Instance().Data->Get<ProgressionData>().winRate) * 100,
                WalletModel::Instance().GetCurrentInventoryInDollars());
}

// ---- level after level

void PlayLevels(JourneyDevice& device, JourneyPlayer& player, int levels) {
    auto& progression = ProgressionModel::Instance();
    PrintHead();
    int tries = 0, killAt = levels / 2;
    for (int wins = 0; wins < levels;) {
        if (player.WaitForLife(device)) {
            std::printf("      no lives left: half an hour later there %s\n",
                        WalletModel::Instance().Lives() == 1 ? "is one" : "are others");
            continue;
        }
        int level = progression.CurrentUserJourneyLevel();
        auto next = progression.NexLevel();
        if (wins == killAt) {
            killAt = -1;
            player.Start();
            device.Frame();
            device.Wait(5 * Minute);
            device.SwitchOff();
            device.LogIn();
            PrintWallet(level, next.InternalLevel, NameOf(next.UserDifficulty), "killed");
            continue;
        }
        bool isWon = player.PlayNextLevel(device);
        wins += isWon;
        PrintWallet(level, next.InternalLevel, NameOf(next.UserDifficulty), isWon ? "won" : "lost");
        if (++tries > levels * 30)
            throw std::runtime_error("the player is stuck");
    }
    std::printf("%d tries for %d levels\n\n", tries, levels);
}

bool IsTheSameAfterARestart(JourneyDevice& device) {
    auto before = Document();
    device.SwitchOff();
    device.LogIn();
    bool isSame = Document() == before;
    std::printf("after a restart everything is %s\n\n", isSame ? "as it was" : "NOT as it was");
    if (!isSame)
        std::printf("%s\n%s\n", before.c_str(), Document().c_str());
    return isSame;
}

// ---- day after day

std::string Describe(const std::vector<Reward>& rewards) {
    std::string text;
    for (auto& reward : rewards)
        text += Compose(text.empty() ? "" : ", ", NameOf(reward.RewardType), " ", reward.ShowAmount() ? reward.Amount : reward.Duration,
                        reward.ShowDuration() ? " min" : "");
    return text;
}

// Takes whatever waits, as the home screen will offer it.
std::string TakeGifts() {
    std::string taken;
    if (auto gifts = WelcomeBackUtil::TakeGifts(); !gifts.empty())
        taken += "welcome back: " + Describe(gifts) + "; ";
    auto& bonus = DailyBonusModel::Instance();
    if (bonus.CanClaim()) {
        taken += Compose("day ", bonus.CurrentDay(), " of week ", bonus.CurrentConfig()->ConfigOrder, ": ");
        auto claim = bonus.Claim();
        taken += Describe(claim.DayRewards) + (claim.Settings ? ", and for many days: " + Describe(claim.MilestoneRewards) : "") + "; ";
    }
    auto& coins = DailyCoinsModel::Instance();
    int claims = 0;
    for (; coins.IsEnabled() && coins.CanClaim(); ++claims)
        coins.Claim();
    if (claims > 0)
        taken += Compose(claims, " times ", coins.Reward().Amount, " coins");
    return taken;
}

bool ComeBackForTwoWeeks(JourneyDevice& device) {
    bool isFine = true;
    int64_t firstNoon = (GameTime::UtcNowTimestamp() / Day + 1) * Day + Day / 2;
    for (int day : {1, 2, 3, 4, 6, 7, 8, 9, 10, 14}) {  // one day is missed, and then three
        device.SwitchOff();
        device.Wait(firstNoon + (day - 1) * Day + day * 10 * Minute - GameTime::UtcNowTimestamp());
        device.LogIn();
        std::printf("day %2d  %s\n", day, TakeGifts().c_str());
        device.Frame();
        device.SwitchOff();
        device.Wait(5 * Minute);
        device.LogIn();
        if (auto again = TakeGifts(); !again.empty()) {
            std::printf("        AND AGAIN five minutes later: %s\n", again.c_str());
            isFine = false;
        }
    }
    PrintHead();
    PrintWallet(ProgressionModel::Instance().CurrentUserJourneyLevel(), 0, "", "");
    return isFine;
}
}  // namespace

bool Purse::Show(int levels, uint64_t seed) {
    JourneyDevice device(seed);
    device.LogIn();
    JourneyPlayer player(seed);
    PlayLevels(device, player, levels);
    bool isFine = IsTheSameAfterARestart(device);
    return ComeBackForTwoWeeks(device) && isFine;
}
