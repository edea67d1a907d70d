#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "Utility/Log.h"

CARD_EFFECT(Box, BoxCardEffect)

BoxCardEffect::BoxCardEffect(CardEffectSettings& settings, Card& card)
    : BaseCardEffect(settings, card),
      _cycle(settings.BoxEffectSettings.value_or(BoxEffectSettings())),
      _lid{_cycle.StartOpen, _cycle.InitialCounter} {
    if (_lid.counter <= 0)
        _lid.counter = Duration();
}

bool BoxCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && MyCard->IsOpen(); }

std::string BoxCardEffect::Describe() const { return Compose(_lid.isOpen ? "open" : "closed", " for ", _lid.counter); }

// The count stays that of the state in the level file: stored seeds rest on it.
void BoxCardEffect::OnInitialized() {
    if (_cycle.RandomStartOpen)
        _lid.isOpen = MyCard->Controller.RandomnessProvider.NextBoolean();
}

bool BoxCardEffect::CanBeUsedByBooster(RewardType) const { return MyCard->IsOpen(); }
bool BoxCardEffect::CanBeUsedByPowerUp(RewardType) const { return MyCard->IsOpen(); }

void BoxCardEffect::OnUserAction(BaseUserAction& action) {
    if (!IsActive())
        return;
    _before.Remember(action, _lid);
    if (--_lid.counter > 0)
        return;
    _lid.isOpen = !_lid.isOpen;
    _lid.counter = Duration();
}

void BoxCardEffect::OnBuyWildcard(BuyWildcardAction& action) {
    if (!IsActive() || _lid.isOpen)
        return;
    _before.Remember(action, _lid);
    _lid.isOpen = true;
}

std::string BoxCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    auto& cycle = settings.BoxEffectSettings;
    if (!cycle)
        return "Box has no BoxEffectSettings";
    if (cycle->OpenDuration <= 0)
        return "Open duration for box is 0";
    if (cycle->CloseDuration <= 0)
        return "Close duration for box is 0";
    if (owner.BlockedBy.empty())
        return {};
    if (cycle->RandomStartOpen)
        return "Can not use random open option when box is blocked by other cards!";
    if (!cycle->StartOpen)
        return "Box is closed below other cards!";
    if (cycle->InitialCounter < 2)
        return "Initial counter for box below other cards should be greater than 1";
    return {};
}
