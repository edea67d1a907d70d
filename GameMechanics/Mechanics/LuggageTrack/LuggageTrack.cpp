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

Vector2 LuggageTrackSettings::FromEnd(const Vector3& place) const {
    auto way = place - RayCastPosition;
    auto direction = RotatedRect::DirectionOf(RotationInRadians());
    return {way.x * direction.x + way.y * direction.y + RayCastSize.x / 2, way.y * direction.x - way.x * direction.y};
}

float LuggageTrackSettings::ReachOf(const TableElementSettings& rider) const {
    auto size = rider.GetSize();
    auto turned = RotatedRect::DirectionOf(rider.RotationInRadians() - RotationInRadians());
    return (std::abs(size.x * turned.x) + std::abs(size.y * turned.y)) / 2;
}

bool LuggageTrackSettings::StopsAtItsEnds(const TableElementSettings& rider) const {
    float fromMiddle = FromEnd(rider.position).x - FromEnd(position).x, reach = ReachOf(rider) - OverlapTolerance / 2;
    auto stopsAt = [&](float end) { return std::abs(std::remainder(fromMiddle - end, Increment())) < reach; };
    return stopsAt(-Size.x / 2) || stopsAt(Size.x / 2);
}

LuggageTrack::LuggageTrack(SolitaireEngine& engine, LuggageTrackSettings& settings)
    : Carrier(engine, settings, CardEffectType::LuggageTrack),
      SettingsInfo(settings),
      _direction(RotatedRect::DirectionOf(settings.RotationInRadians())),
      _window(settings.FromEnd(settings.position)) {}

std::string LuggageTrack::Describe() const { return Compose("ran ", CurrentMovement()); }

float LuggageTrack::CurrentMovement() const {
    int parts = SettingsInfo.MovementParts, done = _steps == 0 ? 0 : (_steps - 1) % parts + 1;
    return done == parts ? SettingsInfo.RayCastSize.x : MovementIncrement() * static_cast<float>(done);
}

// ---- Places

LuggageTrack::Place LuggageTrack::MakePlace(const TableElement& rider) const {
    auto place = SettingsInfo.FromEnd(rider.GetSettings().position);
    return {place.x, SettingsInfo.ReachOf(rider.GetSettings()), std::abs(place.y - _window.y) <= SettingsInfo.Size.y / 2};
}

const LuggageTrack::Place& LuggageTrack::PlaceOf(const TableElement& rider) const {
    for (size_t i = 0; i < _places.size(); ++i)
        if (AllElements[i] == &rider)
            return _places[i];
    if (auto* card = rider.AsCard(); card && card->Replaces)
        return PlaceOf(*card->Replaces);
    throw std::out_of_range(Compose("element ", rider.Id, " doesn't ride on track ", Id));
}

// A rider disappears completely at the end before it comes back at the start.
float LuggageTrack::PlaceNow(const Place& start) const {
    float place = start.middle - CurrentMovement();
    return place < -start.reach ? place + SettingsInfo.RayCastSize.x : place;
}

Vector3 LuggageTrack::ShiftOf(const TableElement& rider) const {
    auto& place = PlaceOf(rider);
    return _direction * (PlaceNow(place) - place.middle);
}

bool LuggageTrack::IsInsideVisibleTrack(const TableElement& rider) const {
    auto& place = PlaceOf(rider);
    return place.isInRow && std::abs(PlaceNow(place) - _window.x) <= SettingsInfo.Size.x / 2;
}

bool LuggageTrack::IsPartiallyVisible(const TableElement& rider) const {
    auto& place = PlaceOf(rider);
    return std::abs(PlaceNow(place) - _window.x) <= SettingsInfo.Size.x / 2 + place.reach;
}

// ---- During play

void LuggageTrack::OnInitialized() {
    for (auto* element : Controller.TableController.GetTableElements())
        if (MayRide(*element) && SettingsInfo.Carries(element->GetPosition().Flat())) {
            AllElements.push_back(element);
            _places.push_back(MakePlace(*element));
            if (auto* card = element->AsCard())
                Watch<LuggageTrackCardEffect>(*card);
        }
}

void LuggageTrack::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    PlainStepAction<LuggageTrack>::AddTo(owner, actions, *this);
}

void LuggageTrack::AddCard(Card& card) {
    if (card.Replaces && AllElements.Contains(card.Replaces))
        AllElements.push_back(&card);
}
