#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrack.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "GameMechanics/UserActions/StepAction.h"
#include "Utility/Log.h"

#include <cmath>

TABLE_ELEMENT(LuggageTrack, LuggageTrack, LuggageTrackSettings)

std::string LuggageTrackSettings::Validate(const LevelSettingsInput& level) const {
    if (MovementParts < 1)
        return "Luggage track needs to have more movement parts!";
    if (Size.x <= 0 || Size.y <= 0 || RayCastSize.x <= 0 || RayCastSize.y <= 0)
        return "Luggage track needs a size!";
    return TableElementSettings::Validate(level);
}

// Sets the width first, so that the track isn't scaled with it: a wider window shows more of the same track.
void LuggageTrackSettings::MoveTo(const Place& place) {
    Size.x = place.size.x;
    RayCastPosition = Follow(RayCastPosition, place);
    BottomPosition = Follow(BottomPosition, place);
    RayCastSize = Follow(RayCastSize, place);
    RayCastRotation = RayCastRotation + place.rotation - rotation;
    TableElementSettings::MoveTo(place);
}

Vector2 LuggageTrackSettings::ToTrackPosition(const Vector3& place) const {
    auto offset = place - RayCastPosition;
    auto direction = RotatedRect::DirectionOf(RotationInRadians());
    return {offset.x * direction.x + offset.y * direction.y + RayCastSize.x / 2, offset.y * direction.x - offset.x * direction.y};
}

float LuggageTrackSettings::HalfLengthOf(const TableElementSettings& rider) const {
    auto size = rider.GetSize();
    auto direction = RotatedRect::DirectionOf(rider.RotationInRadians() - RotationInRadians());
    return (std::abs(size.x * direction.x) + std::abs(size.y * direction.y)) / 2;
}

// The belt moves by Increment() with each move. So the rider stops at an edge of the window if its distance from this edge is nearly a
// multiple of that.
bool LuggageTrackSettings::StopsAtWindowEdge(const TableElementSettings& rider) const {
    float distanceFromMiddle = ToTrackPosition(rider.position).x - ToTrackPosition(position).x;
    float halfLength = HalfLengthOf(rider) - OverlapTolerance / 2;
    auto stopsAt = [&](float edge) { return std::abs(std::remainder(distanceFromMiddle - edge, Increment())) < halfLength; };
    return stopsAt(-Size.x / 2) || stopsAt(Size.x / 2);
}

LuggageTrack::LuggageTrack(SolitaireEngine& engine, LuggageTrackSettings& settings)
    : Carrier(engine, settings, CardEffectType::LuggageTrack),
      SettingsInfo(settings),
      _direction(RotatedRect::DirectionOf(settings.RotationInRadians())),
      _window(settings.ToTrackPosition(settings.position)) {}

std::string LuggageTrack::Describe() const { return Compose("ran ", CurrentMovement()); }

// Returns how far the belt has moved in this round. After a complete round, this is the length of the track, not 0.
float LuggageTrack::CurrentMovement() const {
    if (_steps == 0)
        return 0;
    int stepsOfRound = (_steps - 1) % SettingsInfo.MovementParts + 1;
    bool isRoundComplete = stepsOfRound == SettingsInfo.MovementParts;
    return isRoundComplete ? SettingsInfo.RayCastSize.x : MovementIncrement() * static_cast<float>(stepsOfRound);
}

// ---- Places

LuggageTrack::Place LuggageTrack::CalculatePlace(const TableElement& rider) const {
    auto position = SettingsInfo.ToTrackPosition(rider.GetSettings().position);
    bool isInRow = std::abs(position.y - _window.y) <= SettingsInfo.Size.y / 2;
    return {position.x, SettingsInfo.HalfLengthOf(rider.GetSettings()), isInRow};
}

// Returns where the rider lay when the level started. If a card has replaced a rider, returns the place of the old rider.
const LuggageTrack::Place& LuggageTrack::StartPlaceOf(const TableElement& rider) const {
    for (size_t i = 0; i < _places.size(); ++i)
        if (AllElements[i] == &rider)
            return _places[i];

    auto* card = rider.AsCard();
    if (card && card->Replaces)
        return StartPlaceOf(*card->Replaces);
    throw std::out_of_range(Compose("element ", rider.Id, " doesn't ride on track ", Id));
}

// A rider disappears completely at the end before it comes back at the start.
float LuggageTrack::CurrentPositionOf(const Place& start) const {
    float distance = start.centre - CurrentMovement();
    return distance < -start.halfLength ? distance + SettingsInfo.RayCastSize.x : distance;
}

Vector3 LuggageTrack::ShiftOf(const TableElement& rider) const {
    auto& start = StartPlaceOf(rider);
    return _direction * (CurrentPositionOf(start) - start.centre);
}

bool LuggageTrack::IsInsideVisibleTrack(const TableElement& rider) const {
    auto& start = StartPlaceOf(rider);
    return start.isInRow && std::abs(CurrentPositionOf(start) - _window.x) <= SettingsInfo.Size.x / 2;
}

bool LuggageTrack::IsPartiallyVisible(const TableElement& rider) const {
    auto& start = StartPlaceOf(rider);
    return std::abs(CurrentPositionOf(start) - _window.x) <= SettingsInfo.Size.x / 2 + start.halfLength;
}

// ---- During play

// Finds the cards and other elements that lie on the belt. From now on they move with it.
void LuggageTrack::OnInitialized() {
    for (auto* element : Controller.TableController.GetTableElements()) {
        if (!MayRide(*element) || !SettingsInfo.Carries(element->GetPosition().Flat()))
            continue;
        AllElements.push_back(element);
        _places.push_back(CalculatePlace(*element));
        if (auto* card = element->AsCard())
            AddHidingEffect<LuggageTrackCardEffect>(*card);  // the card can't be played while it is outside the visible part of the belt
    }
}

void LuggageTrack::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    PlainStepAction<LuggageTrack>::AddTo(owner, actions, *this);
}

void LuggageTrack::AddCard(Card& card) {
    if (card.Replaces && AllElements.Contains(card.Replaces))
        AllElements.push_back(&card);
}
