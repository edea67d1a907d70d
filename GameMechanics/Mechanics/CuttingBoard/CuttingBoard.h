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
    // Returns whether two of its cards overlap. The numbers are indices of MyCards(). Call UpdateTouches() before.
    bool Touch(int place, int other) const;
    void UpdateTouches();  // updates the results of Touch() for cards that are new or have moved

    std::string Describe() const override;
    void OnInitialized() override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;

protected:
    StepAction& CreateAction() override;

private:
    struct ComparedCard {
        const Card* card = nullptr;
        Vector3 position, rotation;
        bool operator==(const ComparedCard&) const = default;
    };

    int _boardIndex = 1;
    std::vector<ComparedCard> _comparedCards;  // the cards and places that were compared last
    std::vector<bool> _touches;  // for each pair of cards (see PairIndex()), whether they overlap
};
