#include "Features/LuckyMail/LuckyMailModel.h"
#include "Players/Visit.h"

// Stops after a few letters. Pays coins only now and then.
static bool OpenLetter(SimulatedPlayer& player) {
    constexpr int Enough = 4, PaysOneIn = 6;
    auto& mail = LuckyMailModel::Instance();
    auto pays = [&](int64_t coins) { return coins == 0 || (player.random.Range(0, PaysOneIn) == 0 && player.Pays(coins)); };
    if (!mail.IsActive())
        return false;
    auto& run = mail.Info()->Run;
    if (!run)
        return mail.CanClaim() && pays(mail.HasClaimedAny() ? mail.Info()->RerunCost : 0) && mail.StartLuckyMail();
    if (run->Failed) {
        if (!pays(mail.GetRevivePrice()) || !mail.OnContinue())
            mail.GiveUp();
    } else if (mail.IsReachedEnd() || mail.Info()->CurrentIndex >= Enough) {
        player.Receive(mail.ClaimRewards());
    } else if (mail.DrawReward().RewardType != RewardType::LuckyDrawFail) {
        mail.MoveToNextSlot();
    }
    return true;
}

VISIT(LuckyMail, OpenLetter)
