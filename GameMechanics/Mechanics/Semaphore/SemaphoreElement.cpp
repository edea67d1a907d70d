#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"

#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Semaphore/InterceptAction.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Json.h"
#include "Utility/Log.h"

#include <algorithm>

TABLE_ELEMENT(Semaphore, SemaphoreElement, SemaphoreElementSettings)

SemaphoreElement::SemaphoreElement(SolitaireEngine& engine, SemaphoreElementSettings& settings)
    : TableElement(engine, settings),
      SettingsInfo(settings) {
    for (auto& condition : settings.Conditions) {
        condition.Active = true;
        Conditions.push_back(&condition);
    }
}

void SemaphoreElement::OnInitialized() {
    for (auto& condition : SettingsInfo.Conditions)
        if (condition.isRandom)
            condition.CardFilter = Controller.RandomnessProvider.GetRandomFilter(condition.randomCardFilterType);
}

SemaphoreCloudElement& SemaphoreElement::Cloud() const {
    return static_cast<SemaphoreCloudElement&>(Controller.TableController.GetElement(SettingsInfo.CloudsId));
}

// Leaves out the order of Conditions, because only a game on the screen ever changes it.
std::string SemaphoreElement::Describe() const {
    std::string text = "yarn";
    for (auto& condition : SettingsInfo.Conditions)
        if (condition.Active)
            text += Compose(' ', ToJson(condition.CardFilter, {.enumNames = true}));
    return text;
}

InterceptCondition* SemaphoreElement::FindMatchingCondition(Card& card) const {
    auto* filterable = card.AsFilterable();
    if (!filterable)
        return nullptr;
    for (auto* condition : Conditions)
        if (filterable->IsMatching(condition->CardFilter))
            return condition;
    return nullptr;
}

void SemaphoreElement::CompleteCondition(InterceptCondition& condition) {
    condition.Active = false;
    Conditions.Remove(&condition);
}

// Adds the condition at the end of the list. For a solver it must return to its old place, or the moves that the solver finds couldn't
// be repeated in a new game.
void SemaphoreElement::ReopenCondition(InterceptCondition& condition) {
    condition.Active = true;
    Conditions.push_back(&condition);
    if (Controller.OnlyLogic)
        std::sort(Conditions.begin(), Conditions.end());
}

// Also works while other cards cover the semaphore.
void SemaphoreElement::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    auto* play = dynamic_cast<PlayRegularCardAction*>(&owner);
    if (play && play->Success() && FindMatchingCondition(play->BaseCard))
        actions.push_back(&Controller.Make<InterceptAction>(*this, *play));
}

// Returns a fault for the designer of the level, or an empty text. A semaphore needs conditions, and a cloud that disappears when played
// cards have met all of them.
std::string SemaphoreElementSettings::Validate(const LevelSettingsInput& level) const {
    if (auto message = TableElementSettings::Validate(level); !message.empty())
        return message;
    if (Conditions.empty())
        return "There are no conditions set!";
    for (auto& element : level.Board.allTableObjects)
        if (element->Id == CloudsId && element->ElementType == TableElementType::SemaphoreCloud)
            return {};
    return "Semaphore does not have its cloud!";
}
