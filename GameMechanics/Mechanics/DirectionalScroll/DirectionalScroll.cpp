#include "GameMechanics/Mechanics/DirectionalScroll/DirectionalScroll.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

#include <algorithm>
#include <cmath>

TABLE_ELEMENT(DirectionalScroll, DirectionalScroll, DirectionScrollSettings)

// Returns the direction from the end of the belt to its start.
static Vector2 DirectionOf(const DirectionScrollSettings& settings) {
    auto across = RotatedRect::DirectionOf(-TableElementSettings::InRadians(settings.RayCastRotation));
    return {across.y, across.x};
}

void DirectionScrollSettings::MoveTo(const Place& place) {
    RayCastPosition = Follow(Vector3{RayCastPosition.x, RayCastPosition.y}, place).Flat();
    BottomPosition = Follow(BottomPosition, place);
    RayCastSize = Follow(RayCastSize, place);
    RayCastRotation = RayCastRotation + place.rotation - rotation;
    TableElementSettings::MoveTo(place);
}

DirectionalScroll::DirectionalScroll(SolitaireEngine& engine, DirectionScrollSettings& settings)
    : Carrier(engine, settings, CardEffectType::DirectionalScrollHiddenEffect),
      SettingsInfo(settings),
      _direction(DirectionOf(settings)) {}

std::string DirectionalScroll::Describe() const { return Compose("ran ", CurrentNormalDistance()); }

// Returns how far this position is from the end of the belt, measured along the belt.
float DirectionalScroll::GetNormalDistance(const Vector3& position) const {
    auto offset = position - SettingsInfo.BottomPosition;
    return std::abs(offset.x * _direction.x) + std::abs(offset.y * _direction.y);
}

// Returns how far the belt has moved. The first card that is left always lies where the first card of the level lay, at InitialDistance.
float DirectionalScroll::CurrentNormalDistance() const {
    if (TargetCards.empty())
        return 0;
    for (auto& rider : TargetCards)
        if (rider.card->InTable())
            return rider.distance - InitialDistance;
    return TargetCards[TargetCards.size() - 1].distance - InitialDistance;
}

Vector3 DirectionalScroll::CurrentDistance() const { return _direction * CurrentNormalDistance(); }

bool DirectionalScroll::IsInReach(const Vector3& place) {
    constexpr Rect VisibleTable{{-540, -785}, {540, 545}};
    return VisibleTable.Contains(place.Flat());
}

bool DirectionalScroll::IsHiding(const Card& card) const { return !IsInReach(card.GetPosition() - CurrentDistance()); }

void DirectionalScroll::OnInitialized() {
    for (auto* element : Controller.TableController.AllTableElements())
        if (MayRide(*element) && SettingsInfo.Carries(element->GetPosition().Flat()))
            AddToBelt(*element);
    if (!TargetCards.empty())
        InitialDistance = TargetCards[0].distance;
}

// Puts an element onto the belt. When the card nearest to the end of the belt has been played, the belt moves on to the next one. So
// TargetCards has all cards, sorted by their distance from this end.
void DirectionalScroll::AddToBelt(TableElement& element) {
    AllElements.push_back(&element);
    auto* card = element.AsCard();
    if (!card)
        return;

    CardOnBelt newCard{card, GetNormalDistance(card->GetPosition())};
    auto comesBefore = [](const CardOnBelt& a, const CardOnBelt& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.card->Id < b.card->Id;
    };
    auto nextCard = std::upper_bound(TargetCards.begin(), TargetCards.end(), newCard, comesBefore);
    TargetCards.insert(nextCard, newCard);
    AddHidingEffect<HiddenByElementEffect>(*card);  // the card can't be played while it lies outside the visible table
}

void DirectionalScroll::AddCard(Card& card) {
    bool belongsToBelt = card.Replaces ? AllElements.Contains(card.Replaces) : SettingsInfo.Carries(card.GetPosition().Flat());
    if (belongsToBelt)
        AddToBelt(card);
}

void DirectionalScroll::RemoveCard(Card& card) {
    AllElements.Remove(&card);
    auto isThisCard = [&](const CardOnBelt& entry) { return entry.card == &card; };
    TargetCards.erase(std::remove_if(TargetCards.begin(), TargetCards.end(), isThisCard), TargetCards.end());
}
