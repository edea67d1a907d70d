#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"

// A plane that stands on a runway and blocks the card below it. After some moves it flies on to another runway of its colour.
// AirplaneLevelController has the list of all planes, AirplaneEffectAction moves them.
class AirplaneCardEffect final : public BaseCardEffect {
public:
    AirplaneCardEffect(CardEffectSettings& settings, Card& card);
    explicit AirplaneCardEffect(CardEffectSettings& settings) : BaseCardEffect(settings) {}  // in the air, without a runway

    int32_t AirplaneId = 0;  // numbers the planes of a level in the order in which they came, from 1
    int32_t ColorSeqId = 0;  // numbers the planes of its colour in the same way
    int64_t Seed = 1398;     // state of its own random generator, which chooses its runways

    AirplaneColor Color() const { return MySettings.AirplaneSettings->Color; }
    int Counter() const { return _counter; }  // moves until it flies on
    bool HasOwnCard() const { return MyCard && MyCard->InTable(); }
    bool ShouldChangeCard() const { return !HasOwnCard() || _counter == 0 || !MyCard->IsOpen(); }

    void RestartWait() { _counter = MySettings.AirplaneSettings->WaitCounter - 1; }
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
