#include "GameMechanics/Mechanics/Factory/FactoryElement.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

#include <cmath>

TABLE_ELEMENT(Factory, FactoryElement, FactoryElementSettings)

// Returns a fault for the designer of the level, or an empty text. The machine over the belt can only put these four effects onto cards.
std::string FactoryElementSettings::Validate(const LevelSettingsInput& level) const {
    if (auto fault = DirectionScrollSettings::Validate(level); !fault.empty())
        return fault;
    switch (ProductSettings.EffectType) {
    case CardEffectType::Freeze:
    case CardEffectType::Box:
    case CardEffectType::Jelly:
    case CardEffectType::MagicBox: return ProductSettings.Validation(level, CardSettingsInfo::CreateDefaultSettings(CardType::Regular));
    default: return Compose(NameOf(ProductSettings.EffectType), " is not supported for factory!");
    }
}

void FactoryElementSettings::MoveTo(const Place& place) {
    ModulePosition = Follow(ModulePosition, place);
    ModuleSize.x = Follow(Vector2{ModuleSize.x, 0}, place).x;
    ModuleRotation = ModuleRotation + place.rotation - rotation;
    DirectionScrollSettings::MoveTo(place);
}

FactoryElement::FactoryElement(SolitaireEngine& engine, FactoryElementSettings& settings)
    : DirectionalScroll(engine, settings),
      FactorySettings(settings),
      ModuleNormalDistance(GetNormalDistance(settings.ModulePosition)),
      _module(RotatedRect::Around(settings.ModulePosition, {settings.ModuleSize.x, settings.ModuleSize.y},
                                  TableElementSettings::InRadians(settings.ModuleRotation))) {}

std::string FactoryElement::Describe() const { return Compose(DirectionalScroll::Describe(), " served ", LastDistance); }

bool FactoryElement::IsHiding(const Card& card) const { return DirectionalScroll::IsHiding(card) || IsBelowModule(card); }

// Returns whether the card now lies below the machine over the belt, where the player can't reach it.
bool FactoryElement::IsBelowModule(const Card& card) const {
    // Most cards are too far away from the machine. Compare the exact areas only for the others. A "normal" distance is measured along the
    // belt.
    float movedDistance = CurrentNormalDistance();  // how far the belt has moved its cards
    float distanceToModule = std::abs(GetNormalDistance(card.GetPosition()) - movedDistance - ModuleNormalDistance);
    float maxDistance =
        (Vector2{FactorySettings.ModuleSize.x, FactorySettings.ModuleSize.y}.Length() + CardUtil::RegularCardSize.Length()) / 2;
    if (distanceToModule > maxDistance)
        return false;

    // These results always stay valid, because they only depend on the card and on movedDistance.
    for (auto& result : _cachedResults)
        if (result.movedDistance == movedDistance && result.card == card.Id)
            return result.isBelowModule;

    // GetPosition() is where the card lay at first. CurrentDistance() is movedDistance as a vector.
    auto currentRect =
        RotatedRect::Around(card.GetPosition() - CurrentDistance(), CardUtil::RegularCardSize, card.GetSettings().RotationInRadians());
    bool isBelowModule = currentRect.Intersects(_module);
    _cachedResults.push_back({movedDistance, card.Id, isBelowModule});
    return isBelowModule;
}

// Returns whether the card can get the factory's effect. Ice can't be removed from pair cards, and copters would fly off with it. A
// MagicBox changes the rank of its card, which a scarf hides.
bool FactoryElement::CanGetProduct(const Card& card) const {
    auto type = card.CardType();
    switch (FactorySettings.ProductSettings.EffectType) {
    case CardEffectType::Freeze: return type != CardType::PairCard && type != CardType::PropellerCard && type != CardType::ZeppelinCard;
    case CardEffectType::MagicBox: return card.SettingsInfo.IsWithRank() && !card.GetEffect(CardEffectType::Scarf);
    default: return true;
    }
}

// Returns whether the card has reached the machine over the belt and now gets the factory's effect, for example ice. The belt moves its
// cards towards its end, and all distances are measured from this end. A card gets the effect only once, even if the player has removed the
// effect from the card.
bool FactoryElement::ShouldGetEffect(const CardOnBelt& cardOnBelt) const {
    auto& [card, distance] = cardOnBelt;
    bool wasServed = distance - LastDistance < ModuleNormalDistance;  // had already passed the machine the last time
    bool hasReachedModule = distance - CurrentNormalDistance() <= ModuleNormalDistance;
    if (wasServed || !hasReachedModule || !card->InTable())
        return false;
    return !card->GetEffect(FactorySettings.ProductSettings.EffectType) && CanGetProduct(*card);
}

// Creates the effect for this card. Raises InitialCounter, the moves until a box opens or closes, by 1 for a MagicBox. Does the same for a
// Box on a covered card, because the move that uncovers the card counts, too.
CardEffectSettings FactoryElement::CreateProduct(const Card& card) const {
    auto product = FactorySettings.ProductSettings;
    bool isMagicBox = product.EffectType == CardEffectType::MagicBox;
    bool isCoveredBox = product.EffectType == CardEffectType::Box && !card.IsOpen();
    if (isMagicBox || isCoveredBox)
        ++product.BoxEffectSettings.value().InitialCounter;
    return product;
}

void FactoryElement::AddAutoAction(BaseUserAction&, List<BaseUserAction*>& actions) {
    actions.push_back(&Controller.Make<FactoryElementAction>(*this));
}
