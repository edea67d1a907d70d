#pragma once

#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardSettings.h"
#include "GameMechanics/DeadEndCheck.h"
#include "GameMechanics/TableElements/AreaTableElement.h"

// A board below a pile of cards. After every few moves, the cards that are left get a new random order.
class CuttingBoard final : public AreaTableElement, public IRestacksCards {
public:
    CuttingBoard(SolitaireEngine& engine, CuttingBoardSettings& settings);

    CuttingBoardSettings& SettingsInfo;
    List<TableElement*> NonCardElements;  // other elements that lie on the board
    CardRandomnessProvider RandomnessProvider;  // fixed seed: the same orders in every game of the level

    int GetMinSiblingIndex() const { return _boardIndex * 100 + 101; }  // the lowest CardIndex of its cards after a shuffle
    // Returns whether two of its cards overlap. The numbers are indices of MyCards(). Call UpdateOverlaps() before.
    bool Overlap(int one, int other) const;
    void UpdateOverlaps();

    std::string Describe() const override;
    void OnInitialized() override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;

protected:
    StepAction& CreateAction() override;

private:
    struct CheckedCard {
        const Card* card = nullptr;
        Vector3 position, rotation;
        bool operator==(const CheckedCard&) const = default;
    };

    int _boardIndex = 1;  // numbers the boards of a level from 1, so that each has its own range of CardIndex
    std::vector<CheckedCard> _checkedCards;  // the cards on the board and their positions at the last check
    std::vector<bool> _overlaps;  // for each pair of cards (see PairIndex()), whether they overlap
};
