#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Covers a card in layers. Each layer is played away with a card from the waste; the covered card stays.
class CoverCardEffect : public BaseCardEffect {
public:
    CoverCardEffect(CardEffectSettings& settings, Card& card);

    int LayerCount;

    bool OverrideBaseAction() const override { return LayerCount > 0 && IsActive(); }
    BaseUserAction* CreateOverrideBaseAction() override;
    bool IsActive() const override;
    std::string Describe() const override;
    bool CanBeDeactivatedByPropeller() const override { return true; }
    bool CanBeUsedByBooster(RewardType) const override;
    bool CanBeUsedByPowerUp(RewardType) const override;
    int GoalCount() const override { return LayerCount == 0 ? 0 : BaseCardEffect::GoalCount(); }

    virtual const TableElement* SharedCover() const { return nullptr; }  // that lies over several cards, and shows the layers
    virtual const char* RemoveSfx() const { return "Level/ice_remove"; }
    virtual bool ShouldDeactivateOnPlay() const { return LayerCount == 0; }
    virtual void OnPlay() { --LayerCount; }
    virtual void OnUndo() { ++LayerCount; }
};
