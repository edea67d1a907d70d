#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// A plane that stands on a runway and blocks the card below it. After some moves it flies on to another runway of its colour.
// AirplaneLevelController keeps all of them, AirplaneEffectAction flies them.
class AirplaneCardEffect final : public BaseCardEffect {
public:
    AirplaneCardEffect(CardEffectSettings& settings, Card& card);
    explicit AirplaneCardEffect(CardEffectSettings& settings) : BaseCardEffect(settings) {}  // waits in the sky for a runway

    int32_t AirplaneId = 0;  // in the order in which planes came into the level, from 1 on
    int32_t ColorSeqId = 0;  // the same, among those of its colour
    int64_t Seed = 1398;     // chooses its runways: a state of a generator of its own

    AirplaneColor Color() const { return MySettings.AirplaneSettings->Color; }
    int Counter() const { return _counter; }  // moves that it still stays
    bool HasOwnCard() const { return MyCard && MyCard->InTable(); }
    bool ShouldChangeCard() const { return !HasOwnCard() || _counter == 0 || !MyCard->IsOpen(); }

    void WaitAnew() { _counter = MySettings.AirplaneSettings->WaitCounter - 1; }
    void ResetCounter(int value) { _counter = value; }
    void DecrementCounter();

    bool IsActive() const override;
    std::string Describe() const override;
    bool CanBeDeactivatedByPropeller() const override { return false; }
    bool IsBlockingCardAction() const override { return !IsDeactivated; }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    int _counter = 0;
};
