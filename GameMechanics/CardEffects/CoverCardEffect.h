#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"

// Covers a card with layers. To remove a layer, the player uses up the top card of the waste pile. The covered card stays where it is.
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

    // If the layers belong to a table element that covers several cards, returns this element. Otherwise returns null.
    virtual const TableElement* SharedCover() const { return nullptr; }
    virtual const char* RemoveSfx() const { return "Level/ice_remove"; }
    virtual bool ShouldDeactivateOnPlay() const { return LayerCount == 0; }
    virtual void OnPlay() { --LayerCount; }
    virtual void OnUndo() { ++LayerCount; }
};
