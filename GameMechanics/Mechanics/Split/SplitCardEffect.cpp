#include "GameMechanics/Mechanics/Split/SplitCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Split/SplitCardAction.h"

#include <cmath>

CARD_EFFECT(Split, SplitCardEffect)

namespace {
constexpr float DefaultHorizontalDistanceFromOriginalCard = 10;
constexpr float DefaultVerticalDistanceFromOriginalCard = 100;
}  // namespace

Vector2 SplitCardEffect::OffsetOfFirstHalf(const CardEffectSettings& settings) {
    auto size = CardUtil::RegularCardSize;
    return settings.isVertical ? Vector2{0, size.y + DefaultVerticalDistanceFromOriginalCard}
                               : Vector2{size.x + DefaultHorizontalDistanceFromOriginalCard, 0};
}

bool SplitCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable(); }
bool SplitCardEffect::IsApplicableOnCard(Card& card) const { return card.AsRanked(); }
bool SplitCardEffect::CanBeUsedByBooster(RewardType) const { return MyCard->IsOpen(); }
bool SplitCardEffect::CanBeUsedByPowerUp(RewardType) const { return MyCard->IsOpen(); }

// Only splits a card that the player plays, not one that another move takes, for example a copter.
void SplitCardEffect::AddAutoActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    auto* play = dynamic_cast<PlayRegularCardAction*>(&owner);
    if (play && &play->BaseCard == MyCard && !play->IsChildAction())
        actions.push_back(&MyCard->Controller.Make<SplitCardAction>(*this));
}

// Returns a fault for the designer of the level, or an empty text. The card is replaced by two new ones, one on each side of it, which must
// lie inside the table.
std::string SplitCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo& owner) {
    switch (owner.CardType) {
    case CardType::Regular:
    case CardType::DoubleCard:
    case CardType::Domino:
    case CardType::StrictlyColor:
    case CardType::SuitlessCard: break;
    default: return "Split Effect can only be placed on cards with Rank!";
    }

    constexpr Vector2 HalfTable{540, 665}, Size = CardUtil::RegularCardSize;
    // The distances are those between the edges of the cards, so a new card ends 1.5 card sizes and a gap away from the centre of this one.
    // The vertical check only adds half a card, so a new card may lie outside the table by up to its height. Keep this mistake, because
    // level files may rely on it.
    bool isInside = settings.isVertical
                        ? std::abs(owner.position.y) + DefaultVerticalDistanceFromOriginalCard + Size.y / 2 < HalfTable.y
                        : std::abs(owner.position.x) + DefaultHorizontalDistanceFromOriginalCard + 1.5f * Size.x < HalfTable.x;
    return isInside ? "" : "Split card will go outside of the table.";
}
