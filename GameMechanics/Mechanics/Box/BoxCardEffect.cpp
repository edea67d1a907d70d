#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

CARD_EFFECT(Box, BoxCardEffect)

BoxCardEffect::BoxCardEffect(CardEffectSettings& settings, Card& card)
    : BaseCardEffect(settings, card),
      _lid(settings.BoxEffectSettings.value_or(BoxEffectSettings())) {}

bool BoxCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && MyCard->IsOpen(); }

void BoxCardEffect::OnInitialized() { _lid.ChooseStartState(MyCard->Controller.RandomnessProvider); }

bool BoxCardEffect::CanBeUsedByBooster(RewardType) const { return MyCard->IsOpen(); }
bool BoxCardEffect::CanBeUsedByPowerUp(RewardType) const { return MyCard->IsOpen(); }

void BoxCardEffect::OnUserAction(BaseUserAction& action) {
    if (IsActive())
        _lid.CountMove(action);
}

void BoxCardEffect::OnBuyWildcard(BuyWildcardAction& action) {
    if (IsActive())
        _lid.Open(action);
}

// Returns a fault for the designer of the level, or an empty text. A box below other cards must be open when these cards have gone.
std::string BoxCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    auto& cycle = settings.BoxEffectSettings;
    if (!cycle)
        return "Box has no BoxEffectSettings";
    if (auto fault = OpenCloseCycle::FindFault(*cycle); !fault.empty())
        return fault;

    if (owner.BlockedBy.empty())
        return {};
    if (cycle->RandomStartOpen)
        return "Can not use random open option when box is blocked by other cards!";
    if (!cycle->StartOpen)
        return "Box is closed below other cards!";
    // The move that uncovers the box already counts, so with a counter of 1 the box would close at once.
    if (cycle->InitialCounter < 2)
        return "Initial counter for box below other cards should be greater than 1";
    return {};
}
