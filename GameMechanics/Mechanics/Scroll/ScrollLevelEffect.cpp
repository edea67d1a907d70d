#include "GameMechanics/Mechanics/Scroll/ScrollLevelEffect.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Scroll/ScrollHiddenEffect.h"
#include "GameMechanics/Mechanics/Scroll/ScrollLevelAction.h"
#include "Utility/Log.h"

#include <algorithm>
#include <limits>

LEVEL_EFFECT(ScrollLevelEffect)

namespace {
bool StopsScrolling(const TableElement& element) {
    auto type = element.Type();
    return type == TableElementType::Card || type == TableElementType::CuttingBoard || type == TableElementType::Slider;
}
float UpperEdge(const TableElement& card) { return card.GetPosition().y + CardUtil::RegularCardSize.y / 2; }
}  // namespace

ScrollLevelEffect::ScrollLevelEffect(SolitaireEngine& engine, const LevelEffectSettings& settings)
    : BaseLevelEffect(engine, settings),
      _hidden(CardEffectSettings::CreateDefaultSettings(CardEffectType::ScrollHiddenEffect)) {}

float ScrollLevelEffect::HighestCardTop() const {
    float highest = std::numeric_limits<float>::lowest();
    for (auto* element : Engine.TableController.AllTableElements())
        if (element->AsCard() && element->IsInPlay())
            highest = std::max(highest, UpperEdge(*element));
    return highest;
}

float ScrollLevelEffect::YOffset() {
    if (HasHiddenCards())
        return -Scrolled();
    _realMaxOffset = std::max(_realMaxOffset.value_or(Scrolled()), HighestCardTop() - WindowTop);
    return -std::min(Scrolled(), *_realMaxOffset);
}

std::string ScrollLevelEffect::Describe() const { return Compose("scrolled ", Scrolled()); }

void ScrollLevelEffect::OnTableInitialized() {
    _startOffset = FindLowestPosition().value_or(0);
    _yOffset = _startOffset;
    IncludeNewCards();
}

// Lets a tall table scroll after each move. Some moves ask for a delay, so that the player sees a card leave first.
void ScrollLevelEffect::AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    auto& scroll = Engine.Make<ScrollLevelAction>(*this);
    scroll.VisualDelay += owner.DelayScroll;
    actions.push_back(&scroll);
}

// Cards above the visible part of a tall table can't be played. So adds a hiding effect to the cards that are new since the last call.
// Returns the number of elements before this call. To undo it, pass this number to ForgetCardsSince().
size_t ScrollLevelEffect::IncludeNewCards() {
    auto& elements = Engine.TableController.AllTableElements();
    size_t knownBefore = _includedElements;
    for (; _includedElements < elements.size(); ++_includedElements) {
        auto* card = elements[_includedElements]->AsCard();
        if (card && !card->GetEffect(_hidden.EffectType))
            card->AddEffect(&Engine.Make<ScrollHiddenEffect>(_hidden, *card));
    }
    bool hasNewElements = _includedElements > knownBefore;
    if (hasNewElements)
        UpdateHiddenEffects();
    return knownBefore;
}

void ScrollLevelEffect::ForgetCardsSince(size_t count) {
    auto& elements = Engine.TableController.AllTableElements();
    for (; _includedElements > count; --_includedElements)
        if (auto* card = elements[_includedElements - 1]->AsCard())
            card->RemoveEffect(_hidden.EffectType);
}

std::optional<float> ScrollLevelEffect::FindLowestPosition() const {
    std::optional<float> lowest;
    for (auto* element : Engine.TableController.AllTableElements())
        if (element->IsInPlay() && StopsScrolling(*element))
            lowest = std::min(lowest.value_or(std::numeric_limits<float>::max()), element->GetScrollLevelYPosition());
    return lowest;
}

void ScrollLevelEffect::CalculateOffset() {
    auto lowest = FindLowestPosition();
    // Leave an empty table where it is, so that cards that an undo brings back are hidden or visible as before.
    if (!lowest)
        return;
    _yOffset = *lowest;
    UpdateHiddenEffects();  // even if nothing scrolls, because a dough moves cards, too
}

// Hides the cards whose upper edge lies above the visible part of the table, and no others.
void ScrollLevelEffect::UpdateHiddenEffects() {
    for (auto* element : Engine.TableController.AllTableElements()) {
        auto* card = element->AsCard();
        auto* effect = card ? card->GetEffect(_hidden.EffectType) : nullptr;
        if (effect)
            effect->IsDeactivated = UpperEdge(*card) <= WindowTop + Scrolled();
    }
}
