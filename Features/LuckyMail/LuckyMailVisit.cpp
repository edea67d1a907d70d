#include "Features/LuckyMail/LuckyMailModel.h"
#include "Players/Visit.h"

// A simulated player does one thing in the game Lucky Mail: starts a run, opens a letter, pays after a letter with a sock, or collects the
// gifts. Stops a run after a few letters, and pays coins only now and then.
static bool OpenLetter(SimulatedPlayer& player) {
    constexpr int MaxRounds = 4, ChancesPerPayment = 6;
    auto& mail = LuckyMailModel::Instance();
    if (!mail.IsActive())
        return false;

    auto pays = [&](int64_t coins) { return coins == 0 || (player.random.Range(0, ChancesPerPayment) == 0 && player.AgreesToPay(coins)); };
    auto& run = mail.Info()->Run;
    if (!run) {
        if (!mail.CanClaim())  // the player can't play: the event is over, or needs more won levels
            return false;
        int64_t price = mail.HasClaimedAny() ? mail.Info()->RerunCost : 0;
        return pays(price) && mail.StartLuckyMail();
    }

    if (run->Failed) {
        bool hasContinued = pays(mail.GetRevivePrice()) && mail.OnContinue();
        if (!hasContinued)
            mail.GiveUp();
    } else if (mail.IsReachedEnd() || mail.Info()->CurrentIndex >= MaxRounds) {
        player.Receive(mail.ClaimRewards());
    } else if (mail.DrawReward().RewardType != RewardType::LuckyDrawFail) {
        mail.MoveToNextSlot();
    }
    return true;
}

VISIT(LuckyMail, OpenLetter)
