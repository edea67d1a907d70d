#pragma once

#include "GameMechanics/Mechanics/RedCarpet/RedCarpetSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class PlayRegularCardAction;

// A carpet that shows which cards it wants, one after the other. With each of them it rolls up a little, and frees the
// cards that it no longer lies on. It is in the table as long as it wants any.
class RedCarpet final : public TableElement {
public:
    RedCarpet(SolitaireEngine& engine, RedCarpetSettings& settings);

    RedCarpetSettings& SettingsInfo;

    CarpetCondition* Current() const;  // the one that counts now
    bool Takes(const PlayRegularCardAction& play) const;

    std::string Describe() const override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    bool ReportInTable() const override { return TableElement::ReportInTable() && Current(); }
};
