#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/Mechanics/MagicArea/MagicAreaSettings.h"
#include "GameMechanics/TableElements/AreaTableElement.h"

class CardWithRank;

// A mat below some cards. After every few moves, the open cards on the mat get new ranks from the mat's own shuffled deck.
class MagicArea final : public AreaTableElement {
public:
    MagicArea(SolitaireEngine& engine, MagicAreaSettings& settings);

    MagicAreaSettings& SettingsInfo;
    int CurrentIndex = 0;  // index of the last rank that was used

    void AssignNewRank(CardWithRank& card);

    std::string Describe() const override;
    void OnInitialized() override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override { ReleasePlace(card, owner); }
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) override { ReleasePlace(card, owner); }

protected:
    StepAction& CreateAction() override;
    bool Accepts(Card& card) const override;

private:
    CardRankInfo NextRank();

    List<CardRankInfo, 52> _myRanks;
};
