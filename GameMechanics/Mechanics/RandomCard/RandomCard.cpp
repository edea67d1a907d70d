#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"

// A random card is replaced by one of its options when the board is created. Each choice uses a random number, in the order of the level.
// Afterwards only the RandomEffect on the card shows that it was a random card.
static Card* ChooseCard(SolitaireEngine& engine, CardSettingsInfo& settings) {
    auto* option = engine.RandomnessProvider.GetRandom(settings.RandomCardOptions);
    if (!option)
        return nullptr;

    // Changes the settings of this run. Each run of a level has its own copy.
    option->Id = settings.Id;
    option->position = settings.position;
    option->rotation = settings.rotation;
    option->BlockedBy = settings.BlockedBy;
    if (settings.CardDealerOptions && settings.CardDealerOptions->HasCards())
        option->CardDealerOptions = settings.CardDealerOptions;

    option->EffectsList.push_back(CardEffectSettings::CreateDefaultSettings(CardEffectType::RandomEffect));
    return CardFactory::CreateCardByType(*option, engine);
}

static const bool areRandomCardsKnown = CardFactory::Add(CardType::Random, {&ChooseCard});
