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

void RopeElement::OnInitialized() {
    for (auto& point : SettingsInfo.Points) {
        auto& card = *Controller.TableController.FindCard(point.Id);
        auto* effect = card.GetEffect(CardEffectType::RopePoint);
        if (!effect) {
            auto& settings = Controller.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::RopePoint));
            settings.RopePointPosition = point.RopePointPosition;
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
    auto& table = card.Controller.TableController;
    if (auto* effect = card.GetEffect(CardEffectType::RopePoint))
        for (int32_t rope : effect->MySettings.RopeOwners)
            for (auto& point : static_cast<RopeElement&>(table.GetElement(rope)).SettingsInfo.Points)
                AddGroup(*table.FindCard(point.Id), cards);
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

// Returns whether question(card) is true. For a random card, also returns true if question() is true for one of its options.
template <class Question>
static bool MayBe(const CardSettingsInfo& card, Question question) {
    auto& options = card.RandomCardOptions;
    return question(card) || std::any_of(options.begin(), options.end(), question);
}

std::string RopeSettings::Validate(const LevelSettingsInput& level) const {
    if (Points.size() != 2)
        return "Rope does not have both points!";
    for (auto& point : Points) {
        bool isBehind = false;
        const CardSettingsInfo* card = nullptr;
        for (auto& element : level.Board.allTableObjects) {
            isBehind = isBehind || element.get() == this;
            if (element->Id == point.Id && element->ElementType == TableElementType::Card) {
                card = static_cast<const CardSettingsInfo*>(element.get());
                break;
            }
        }
        if (!card)
            return "Rope is tied to a card that does not exist!";
        if (isBehind)
            return "Rope points are behind cards, it is a visual glitch, reorder rope";
        if (MayBe(*card, [](auto& one) { return one.ContainsEffect(CardEffectType::Scarf); }))
            return "Rope can not be tied to a card with a scarf, it would lock all cards of the rope";
        if (MayBe(*card, [](auto& one) { return one.CardType == CardType::CardCollector || one.CardType == CardType::PairCard; }))
            return "Rope can not be tied to a collector or a pair card, they take other cards and would take one of the rope twice";
    }
    return {};
}
