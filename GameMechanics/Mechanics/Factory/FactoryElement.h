#pragma once

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionalScroll.h"
#include "GameMechanics/Mechanics/Factory/FactoryElementSettings.h"

#include <vector>

// A belt that runs through a machine, its module. Cards that reach the machine get a card effect: Freeze, Box, Jelly or MagicBox. The
// player can't reach cards below the machine.
class FactoryElement final : public DirectionalScroll {
public:
    FactoryElement(SolitaireEngine& engine, FactoryElementSettings& settings);

    FactoryElementSettings& FactorySettings;
    const float ModuleNormalDistance;  // distance of the machine from the end of the belt
    float LastDistance = 0;            // how far the belt had moved when cards last got the effect

    bool IsHiding(const Card& card) const override;
    // Returns whether the card has reached the machine since cards last got the effect, and can get it.
    bool ShouldGetEffect(const CardOnBelt& cardOnBelt) const;
    CardEffectSettings CreateProduct(const Card& card) const;

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

private:
    struct CachedResult {
        float movedDistance;
        int32_t card;
        bool isBelowModule;
    };

    bool IsBelowModule(const Card& card) const;
    bool CanGetProduct(const Card& card) const;

    RotatedRect _module;
    mutable std::vector<CachedResult> _cachedResults;  // cached results of IsBelowModule(), only for cards near the machine
};
