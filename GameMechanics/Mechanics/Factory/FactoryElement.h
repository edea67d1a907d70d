#pragma once

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionalScroll.h"
#include "GameMechanics/Mechanics/Factory/FactoryElementSettings.h"

#include <vector>

// A belt that runs through a machine: cards that ride through it get ice, a crate, jelly or a magic crate. Below the machine
// nobody can reach them.
class FactoryElement final : public DirectionalScroll {
public:
    FactoryElement(SolitaireEngine& engine, FactoryElementSettings& settings);

    FactoryElementSettings& FactorySettings;
    const float ModuleNormalDistance;  // from the belt's end
    float Served = 0;                  // how far the belt had run when cards got something last

    bool IsHiding(const Card& card) const override;
    // Whether the card gets something once the belt has run on from where it had served last.
    bool IsDue(const Rider& rider) const;
    CardEffectSettings CreateProduct(const Card& card) const;

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

private:
    struct Answer {
        float ran;
        int32_t card;
        bool isBelowModule;
    };

    bool IsBelowModule(const Card& card) const;
    bool Suits(const Card& card) const;

    RotatedRect _module;
    mutable std::vector<Answer> _answers;  // for the few cards beside the machine, as far as anybody has asked
};
