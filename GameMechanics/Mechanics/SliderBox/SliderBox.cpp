/*
 * Gathers the cards in the box when the level starts and tells which of them the lid hides. The
 * rectangles of the halves are set once; a step only flips OpenState, and IsHiding() works out its
 * answer from that at each call. TargetCards must be filled before the box can count as in the
 * table, because ReportInTable() looks at no other cards.
 */
#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "GameMechanics/UserActions/StepAction.h"
#include "Utility/Log.h"

TABLE_ELEMENT(Slider, SliderBox, SliderSettings)

void SliderSettings::MoveTo(const Place& place) {
    // Both middles are places on the table, not offsets from the box, so they must move along with
    // it.
    LeftPosition = Follow(LeftPosition, place);
    RightPosition = Follow(RightPosition, place);
    TableElementSettings::MoveTo(place);
}

RotatedRect SliderSettings::HalfAround(const Vector3& middle) const {
    // Half the width but the full height: a box of 400 by 300 has halves of 200 by 300.
    return RotatedRect::Around(middle, {Size.x / 2, Size.y}, RotationInRadians());
}

SliderBox::SliderBox(SolitaireEngine& engine, SliderSettings& settings)
    : HidingElement(engine, settings, CardEffectType::SliderBoxEffect),
      SettingsInfo(settings),
      OpenState(settings.StartState) {
    SetReportsInTable();
    _leftRect = settings.HalfAround(settings.LeftPosition);
    _rightRect = settings.HalfAround(settings.RightPosition);
}

std::string SliderBox::Describe() const { return Compose("lid ", NameOf(OpenState)); }

static bool Contains(const RotatedRect& rect, const Card& card) { return rect.Contains(card.GetPosition().Flat()); }

// A lid slides between the two halves of the box. Returns whether the box is still in the table, which is true as long as each half
// contains a card.
bool SliderBox::ReportInTable() const {
    bool hasLeftCard = false;
    bool hasRightCard = false;
    for (auto* card : TargetCards) {
        if (!card->InTable())
            continue;
        hasLeftCard = hasLeftCard || Contains(_leftRect, *card);
        hasRightCard = hasRightCard || Contains(_rightRect, *card);
        if (hasLeftCard && hasRightCard)
            return true;
    }
    return false;
}

bool SliderBox::IsHiding(const Card& card) const {
    auto& coveredHalf = OpenState == SliderBoxStartState::Left ? _leftRect : _rightRect;
    return Contains(coveredHalf, card) && InTable();
}

// Two steps cancel out, so StepBack() can be the same as Step().
void SliderBox::Step() { OpenState = OpenState == SliderBoxStartState::Left ? SliderBoxStartState::Right : SliderBoxStartState::Left; }

void SliderBox::OnInitialized() {
    if (SettingsInfo.StartRandom)
        OpenState = Controller.RandomnessProvider.NextBoolean() ? SliderBoxStartState::Left : SliderBoxStartState::Right;
    for (auto* card : Controller.TableController.GetTableCards())
        AddCard(*card);
}

void SliderBox::AddCard(Card& card) {
    // A replacement belongs to the box if its predecessor did, wherever it lies; other cards need
    // their middle inside.
    bool belongsToBox = card.Replaces ? TargetCards.Contains(card.Replaces) : Contains(GetRotatedRect(), card);
    if (!belongsToBox)
        return;
    TargetCards.push_back(&card);
    AddHidingEffect<HiddenByElementEffect>(card);
}

void SliderBox::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    PlainStepAction<SliderBox>::AddTo(owner, actions, *this);
}
