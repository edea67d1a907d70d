#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/RewardType.h"

// The free boosters of a run: one of each kind that is currently unlimited for the player, and one that a tutorial gives.
class BoosterLogicController final : public LevelRule {
public:
    explicit BoosterLogicController(SolitaireEngine& engine);

    bool HasFree(RewardType type) const { return _free.Contains(type); }
    void AddFreeBooster(RewardType type) { _free.push_back(type); }
    void OnPlay(RewardType type) { _free.Remove(type); }
    void OnUndo(RewardType type) { _free.push_back(type); }

    std::string Describe() const override;

private:
    List<RewardType> _free;
};
