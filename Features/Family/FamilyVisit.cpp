#include "Features/Family/FamilyModel.h"
#include "Players/Visit.h"

// Unlocks the family and its members as soon as possible, and collects one treat.
static bool ClaimTreat(SimulatedPlayer& player) {
    auto& family = FamilyModel::Instance();
    if (!family.HasReachedUnlockedLevel())
        return false;
    if (!family.IsUnlocked())
        family.UnlockFamily();

    for (auto id : family.Characters()) {
        family.UnlockCharacter(id);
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
