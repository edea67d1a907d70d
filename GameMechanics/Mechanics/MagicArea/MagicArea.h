#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/Mechanics/MagicArea/MagicAreaSettings.h"
#include "GameMechanics/TableElements/AreaTableElement.h"

class CardWithRank;

// A mat below some cards. Every few moves, those that are open get new ranks from a shuffled deck that belongs to the mat.
class MagicArea final : public AreaTableElement {
public:
    MagicArea(SolitaireEngine& engine, MagicAreaSettings& settings);

    MagicAreaSettings& SettingsInfo;
    int CurrentIndex = 0;  // of the last rank that was used

    void GiveNewRank(CardWithRank& card);

    std::string Describe() const override;
    void OnInitialized() override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override { FreePlace(card, owner); }
    void OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) override { FreePlace(card, owner); }

protected:
    StepAction& CreateAction() override;
    bool Takes(Card& card) const override;

private:
    CardRankInfo NextRank();

    List<CardRankInfo, 52> _myRanks;
};
