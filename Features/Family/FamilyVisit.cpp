#include "Features/Family/FamilyModel.h"
#include "Players/Visit.h"

static bool TakeTreat(SimulatedPlayer& player) {
    auto& family = FamilyModel::Instance();
    if (!family.HasReachedUnlockedLevel())
        return false;
    if (!family.IsUnlocked())
        family.UnlockFamily();
    for (auto id : family.Characters()) {
        family.UnlockCharacter(id);
        auto treat = family.Find(id)->QuestData;
        if (family.ClaimQuest(id)) {
            player.Receive({treat->Reward});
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

VISIT(FamilyTreat, TakeTreat)
VISIT(FamilyChest, OpenChest)
