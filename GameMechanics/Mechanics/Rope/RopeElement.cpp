#include "GameMechanics/Mechanics/Rope/RopeElement.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Rope/RopePointCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

#include <algorithm>

TABLE_ELEMENT(Rope, RopeElement, RopeSettings)

RopeElement::RopeElement(SolitaireEngine& engine, RopeSettings& settings) : TableElement(engine, settings), SettingsInfo(settings) {
    Interactable = false;
}

// Marks the two cards of the rope with a RopePointCardEffect. If several ropes are tied to a card, they share the effect.
void RopeElement::OnInitialized() {
    for (auto& point : SettingsInfo.Points) {
        auto& card = *Controller.TableController.FindCard(point.Id);
        auto* effect = card.GetEffect(CardEffectType::RopePoint);
        if (!effect) {
            auto& settings = Controller.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::RopePoint));
            settings.RopePointPosition = point.RopePointPosition;  // where on the card the screen shows the ends of all its ropes
            effect = &Controller.Make<RopePointCardEffect>(settings, card);
            card.AddEffect(effect);
        }
        effect->MySettings.RopeOwners.push_back(Id);
    }
}

// Adds all connected cards, depth first and in the order of the ropes. This order decides which card leaves the table next.
static void AddGroup(Card& card, RopeElement::Group& cards) {
    if (cards.Contains(&card))
        return;
    cards.push_back(&card);

    auto* effect = card.GetEffect(CardEffectType::RopePoint);
    if (!effect)
        return;
    auto& table = card.Controller.TableController;
    for (int32_t ropeId : effect->MySettings.RopeOwners) {
        auto& rope = static_cast<RopeElement&>(table.GetElement(ropeId));
        for (auto& point : rope.SettingsInfo.Points)
            AddGroup(*table.FindCard(point.Id), cards);
    }
}

RopeElement::Group RopeElement::FindGroup(Card& card) {
    Group cards;
    AddGroup(card, cards);
    return cards;
}

bool RopeElement::ShouldBeShown() const {
    for (auto& point : SettingsInfo.Points)
        if (!Controller.TableController.GetElement(point.Id).InTable())
            return false;
    return true;
}

void RopeElement::ChangeOwner(const Card& before, const Card& now) {
    for (auto& point : SettingsInfo.Points)
        if (point.Id == before.Id)
            point.Id = now.Id;
}

std::string RopeElement::Describe() const {
    std::string text = "rope";
    for (auto& point : SettingsInfo.Points)
        text += Compose(' ', point.Id);
    return text;
}

// Returns whether the condition is true for the card or, if it is a random card, for one of its options.
template <class Condition>
static bool IsOrMayBecome(const CardSettingsInfo& card, Condition condition) {
    auto& options = card.RandomCardOptions;
    return condition(card) || std::any_of(options.begin(), options.end(), condition);
}

// Returns a fault for the designer of the level, or an empty text. A rope needs two cards, which must lie below it and be played like any
// other.
std::string RopeSettings::Validate(const LevelSettingsInput& level) const {
    if (Points.size() != 2)
        return "Rope does not have both points!";

    for (auto& point : Points) {
        bool isRopeBelowCard = false;
        const CardSettingsInfo* card = nullptr;
        for (auto& element : level.Board.allTableObjects) {  // in drawing order
            if (element.get() == this)
                isRopeBelowCard = true;
            if (element->Id == point.Id && element->ElementType == TableElementType::Card) {
                card = static_cast<const CardSettingsInfo*>(element.get());
                break;
            }
        }
        if (!card)
            return "Rope is tied to a card that does not exist!";
        if (isRopeBelowCard)
            return "Rope points are behind cards, it is a visual glitch, reorder rope";

        auto hasScarf = [](auto& possibleCard) { return possibleCard.ContainsEffect(CardEffectType::Scarf); };
        if (IsOrMayBecome(*card, hasScarf))
            return "Rope can not be tied to a card with a scarf, it would lock all cards of the rope";
        auto takesOtherCards = [](auto& possibleCard) {
            return possibleCard.CardType == CardType::CardCollector || possibleCard.CardType == CardType::PairCard;
        };
        if (IsOrMayBecome(*card, takesOtherCards))
            return "Rope can not be tied to a collector or a pair card, they take other cards and would take one of the rope twice";
    }
    return {};
}
