#include "GameMechanics/Mechanics/Jelly/JellyCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"

CARD_EFFECT(Jelly, JellyCardEffect)

// A random condition is always a colour, never a suit, because jelly can't show a suit.
void JellyCardEffect::OnInitialized() {
    if (MySettings.isRandomColor)
        MySettings.CardFiltersList.CardFilters = {MyCard->Controller.RandomnessProvider.GetRandomFilter(RandomCardFilterType::RandomColor)};
}

bool JellyCardEffect::CanPlayOnCard(Card& card) {
    return card.CardType() == CardType::Wildcard ||
           (CardUtil::IsMatchingAny(card, MySettings.CardFiltersList) && !MyCard->HasBlockingEffects());
}

std::string JellyCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo&) {
    if (settings.CardFiltersList.CardFilters.empty() && !settings.isRandomColor)
        return "Card filter not set for Jelly";
    if (settings.Parameter <= 0)
        return "Layer not set for jelly!";
    if (settings.Parameter > 1)
        return "Currently we do not support multiple layers for jelly";
    return {};
}
