#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"

// The effect on a card behind window blinds. Hides the card while the blinds are closed. Boosters can take the card nevertheless.
class WindowBlindsCardEffect final : public BaseCardEffect {
public:
    WindowBlindsCardEffect(CardEffectSettings& settings, Card& card, WindowBlinds& blinds)
        : BaseCardEffect(settings, card),
          _blinds(blinds) {}

    std::string Describe() const override { return {}; }
    bool HasVisual() const override { return false; }  // only the blinds are drawn
    bool IsHiding() const override { return IsActive() && MyCard->InTable() && !_blinds.BlindsOpen(); }
    bool IsBlockingCardAction() const override { return IsHiding(); }
    bool CanBeDeactivatedByPropeller() const override { return _blinds.BlindsOpen(); }
    bool CanBeUsedByBooster(RewardType) const override { return MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->IsOpen(); }

private:
    WindowBlinds& _blinds;
};
