#include "GameMechanics/Mechanics/CardDealer/CardDealerEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/CardDealer/CardDealerEffectAction.h"
#include "GameMechanics/Mechanics/Propeller/PropellerCardAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"

CARD_EFFECT(CardDealer, CardDealerEffect)

std::string CardDealerEffect::Validate(const CardEffectSettings&, const LevelSettingsInput& level, const CardSettingsInfo& owner) {
    return owner.CardDealerOptions ? owner.CardDealerOptions->Validate(level) : "Invalid Card Dealer options. You need to populate them";
}

// Chooses the places and ranks of the cards that the dealer will deal.
// Keep the order of the random numbers for each card, because saved seeds depend on it: area, x, y, rotation.
void CardDealerEffect::OnInitialized() {
    CardSettingsSpawns.clear();
    auto& options = MyCard->SettingsInfo.CardDealerOptions;
    if (!options)
        return;

    auto& random = MyCard->Controller.RandomnessProvider;
    List<CardRankInfo, 52> deck;
    SuitHelper::AppendFullDeck(deck);
    random.Shuffle(deck);

    for (auto& settings : options->cards) {
        auto& card = CardSettingsSpawns.emplace_back(static_cast<const CardSettingsInfo&>(*settings));
        auto* area = random.GetRandom(options->spawnRects);
        card.position = CardUtil::GetRandomPlace(random, area ? *area : SpawnRect());
        card.rotation = {0, 0, static_cast<float>(random.Range(-25, 25))};

        card.BlockedBy.clear();
        // A StrictlyColor card keeps the rank of the level file (RiggedCard), if it has one there. Other cards always get a new one.
        bool needsRank = card.IsWithRank() || (card.CardType == CardType::StrictlyColor && !card.RiggedCard);
        if (needsRank && !deck.empty()) {
            card.RiggedCard = deck.back();
            deck.pop_back();
        }
    }
}

// Deals when a move takes the dealer's card off the table. Other moves on this card don't count, for example one that only removes its ice.
void CardDealerEffect::AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    auto* play = owner.AsCardAction();
    if (!play || !play->Success() || play->BaseCard.Id != MyCard->Id)
        return;
    bool startsCopter = dynamic_cast<PropellerCardAction*>(play);
    if (!startsCopter && !dynamic_cast<PlayRegularCardAction*>(play) && !dynamic_cast<ScarfCardAction*>(play))
        return;

    auto& deal = MyCard->Controller.Make<CardDealerEffectAction>(*this);
    if (startsCopter)
        deal.VisualDelay = 1.5f;  // its copter is shown first
    actions.push_back(&deal);
    owner.HasSpawningCards = true;
}
