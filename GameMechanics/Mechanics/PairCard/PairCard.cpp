#include "GameMechanics/Mechanics/PairCard/PairCard.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/PairCard/PairCardAction.h"
#include "Utility/Log.h"

CARD_TYPE(PairCard, PairCard)

std::string PairCard::DescribeKind() const { return Compose(NameOf(PairCardType()), " ", Level); }

// A cactus can only be played onto a watering can, and the other way round. Something that covers one of the two cards must be removed
// first.
bool PairCard::CanPlayOnOtherCardImplementation(Card& baseCard, bool) {
    if (HasOverridenEffects() || baseCard.HasOverridenEffects() || baseCard.HasBlockingEffects())
        return false;
    return baseCard.CardType() == ::CardType::PairCard && baseCard.SettingsInfo.PairCardType != PairCardType();
}

BaseUserAction* PairCard::CreateDefaultAction() { return &Controller.Make<PairCardAction>(*this); }

// Returns a fault for the designer of the level, or an empty text. Each watering can makes a cactus grow by one level, so the level needs
// exactly as many as complete all its cactuses.
std::string PairCard::Validate(const LevelSettingsInput& level, const CardSettingsInfo& owner) {
    if (owner.ContainsEffect(CardEffectType::Freeze))
        return "Freeze can not be applied on PairCard!";
    if (owner.PairCardType == ::PairCardType::Cactus && (owner.Parameter < 1 || owner.Parameter > MaxCactusLevel))
        return Compose("There is no cactus of level ", owner.Parameter, "!");

    int missingWaterPots = 0;
    for (auto& element : level.Board.allTableObjects) {
        if (element->ElementType != TableElementType::Card)
            continue;
        auto& card = static_cast<const CardSettingsInfo&>(*element);
        if (card.CardType != ::CardType::PairCard)
            continue;

        if (card.PairCardType == ::PairCardType::Cactus)
            missingWaterPots += MaxCactusLevel + 1 - card.Parameter;  // even the largest cactus needs one more can to be complete
        else
            --missingWaterPots;
    }
    if (missingWaterPots > 0)
        return Compose("There are missing WaterPots! (", missingWaterPots, ")");
    if (missingWaterPots < 0)
        return Compose("There are more WaterPots than needed! (", -missingWaterPots, ")");
    return {};
}
