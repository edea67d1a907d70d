#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElementSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class SemaphoreCloudElement;

// Balls of yarn on a needle. Each catches one card of its colour or suit on the way to the waste. With the last ball a cloud disappears.
class SemaphoreElement final : public TableElement {
public:
    SemaphoreElement(SolitaireEngine& engine, SemaphoreElementSettings& settings);

    SemaphoreElementSettings& SettingsInfo;
    List<InterceptCondition*> Conditions;  // those that are still to be met, in the order in which a card tries them

    InterceptCondition* FindMatchingCondition(Card& card) const;
    void Meet(InterceptCondition& condition);
    void TakeBack(InterceptCondition& condition);
    SemaphoreCloudElement& Cloud() const;

    std::string Describe() const override;
    int GoalCount() const override { return static_cast<int>(Conditions.size()); }
    void OnInitialized() override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
};
