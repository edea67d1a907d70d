#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "GameMechanics/UserActions/StepAction.h"
#include "Utility/Log.h"

TABLE_ELEMENT(Slider, SliderBox, SliderSettings)

void SliderSettings::MoveTo(const Place& place) {
    LeftPosition = Follow(LeftPosition, place);
    RightPosition = Follow(RightPosition, place);
    TableElementSettings::MoveTo(place);
}

RotatedRect SliderSettings::HalfAround(const Vector3& middle) const {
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

static bool Holds(const RotatedRect& part, const Card& card) { return part.Contains(card.GetPosition().Flat()); }

bool SliderBox::ReportInTable() const {
    bool left = false, right = false;
    for (auto* card : TargetCards)
        if (card->InTable()) {
            left = left || Holds(_leftRect, *card);
            right = right || Holds(_rightRect, *card);
            if (left && right)
                return true;
        }
    return false;
}

bool SliderBox::IsHiding(const Card& card) const {
    return Holds(OpenState == SliderBoxStartState::Left ? _leftRect : _rightRect, card) && InTable();
}

void SliderBox::Step() { OpenState = OpenState == SliderBoxStartState::Left ? SliderBoxStartState::Right : SliderBoxStartState::Left; }

void SliderBox::OnInitialized() {
    if (SettingsInfo.StartRandom)
        OpenState = Controller.RandomnessProvider.NextBoolean() ? SliderBoxStartState::Left : SliderBoxStartState::Right;
    for (auto* card : Controller.TableController.GetTableCards())
        AddCard(*card);
}

void SliderBox::AddCard(Card& card) {
    if (card.Replaces ? !TargetCards.Contains(card.Replaces) : !Holds(GetRotatedRect(), card))
        return;
    TargetCards.push_back(&card);
    Watch<HiddenByElementEffect>(card);
}

void SliderBox::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    PlainStepAction<SliderBox>::AddTo(owner, actions, *this);
}
