#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElementSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class SemaphoreCloudElement;

// A row of conditions, shown as balls of yarn on a needle. When a played card meets a condition, the semaphore catches the card on its way
// to the waste pile. When all conditions are met, a cloud disappears.
class SemaphoreElement final : public TableElement {
public:
    SemaphoreElement(SolitaireEngine& engine, SemaphoreElementSettings& settings);

    SemaphoreElementSettings& SettingsInfo;
    List<InterceptCondition*> Conditions;  // those that aren't met yet, in the order in which cards are compared with them

    InterceptCondition* FindMatchingCondition(Card& card) const;
    void CompleteCondition(InterceptCondition& condition);
    void ReopenCondition(InterceptCondition& condition);
    SemaphoreCloudElement& Cloud() const;

    std::string Describe() const override;
    int GoalCount() const override { return static_cast<int>(Conditions.size()); }
    void OnInitialized() override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
};
