#include "Features/Family/FamilyModel.h"
#include "Players/Visit.h"

// Now and then, pays coins to end the break of a member of the family, so that the next quest begins at once.
static void EndBreak(SimulatedPlayer& player, FamilyCharacterId id) {
    constexpr int VisitsPerPayment = 10;
    auto& family = FamilyModel::Instance();
    int32_t price = family.CalculateBuyPrice(id);
    bool isInBreak = family.Find(id)->IsUnlocked && family.CurrentState(id) == QuestState::Reroll;
    if (isInBreak && player.random.Range(0, VisitsPerPayment) == 0 && player.AgreesToPay(price))
        family.BuyTreat(id, price);
}

// Unlocks the family and its members as soon as possible, and collects one treat.
static bool ClaimTreat(SimulatedPlayer& player) {
    auto& family = FamilyModel::Instance();
    if (!family.HasReachedUnlockedLevel())
        return false;
    if (!family.IsUnlocked())
        family.UnlockFamily();

    for (auto id : family.Characters()) {
        family.UnlockCharacter(id);
        EndBreak(player, id);
        auto quest = family.Find(id)->QuestData;
        bool gotTreat = family.ClaimQuest(id);
        if (gotTreat) {
            player.Receive({quest->Reward});
            return true;
        }
    }
    return false;
}

static bool OpenChest(SimulatedPlayer& player) {
    auto gifts = FamilyModel::Instance().ClaimMilestone();
    player.Receive(gifts);
    return !gifts.empty();
}

VISIT(FamilyTreat, ClaimTreat)
VISIT(FamilyChest, OpenChest)
