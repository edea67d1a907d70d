#pragma once

#include "GameMechanics/Mechanics/RedCarpet/RedCarpetSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class PlayRegularCardAction;

// A carpet that shows which cards it wants, one after the other. When such a card is played, the carpet rolls up a little and frees the
// cards on which it no longer lies. It is in the table as long as it wants any card.
class RedCarpet final : public TableElement {
public:
    RedCarpet(SolitaireEngine& engine, RedCarpetSettings& settings);

    RedCarpetSettings& SettingsInfo;

    CarpetCondition* Current() const;  // the next condition to meet; null if there is none
    bool Takes(const PlayRegularCardAction& play) const;

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    bool ReportInTable() const override { return TableElement::ReportInTable() && Current(); }
};
