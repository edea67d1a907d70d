#pragma once

#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/MegaDealer/MegaDealerSettings.h"
#include "GameMechanics/DeadEndCheck.h"
#include "GameMechanics/TableElements/CountingElement.h"

// A box that deals new cards onto the table, and waits one move longer each time. The box stays in the table as long as
// any card has to be played.
class MegaDealer final : public CountingElement, public IAddsCards {
public:
    MegaDealer(SolitaireEngine& engine, MegaDealerSettings& settings);

    MegaDealerSettings& SettingsInfo;
    int CounterCap;  // moves from the last deal to the next
    CardRandomnessProvider RandomnessProvider;  // chooses the area of each card

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    StepAction& CreateAction() override;
    bool ReportInTable() const override;
};
