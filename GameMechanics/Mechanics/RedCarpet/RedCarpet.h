#pragma once

#include "GameMechanics/Mechanics/RedCarpet/RedCarpetSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class PlayRegularCardAction;

// A carpet that covers some cards and shows a row of conditions, such as a colour or a rank. When the player plays a card that meets the
// next condition, the carpet rolls up a little and uncovers some of its cards. The carpet leaves the table with its last condition.
class RedCarpet final : public TableElement {
public:
    RedCarpet(SolitaireEngine& engine, RedCarpetSettings& settings);

    RedCarpetSettings& SettingsInfo;

    CarpetCondition* Current() const;  // the next condition to meet; null if there is none
    bool Accepts(const PlayRegularCardAction& play) const;

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    bool ReportInTable() const override { return TableElement::ReportInTable() && Current(); }
};
