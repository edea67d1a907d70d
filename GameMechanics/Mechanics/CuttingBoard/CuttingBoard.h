#pragma once

#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardSettings.h"
#include "GameMechanics/Outlook.h"
#include "GameMechanics/TableElements/AreaTableElement.h"

// A board below a pile of cards. Every few moves it stacks those that are left in a new order.
class CuttingBoard final : public AreaTableElement, public IRestacksCards {
public:
    CuttingBoard(SolitaireEngine& engine, CuttingBoardSettings& settings);

    CuttingBoardSettings& SettingsInfo;
    List<TableElement*> NonCardElements;       // that lie on it
    CardRandomnessProvider RandomnessProvider;  // the same order in every game of the level

    int GetMinSiblingIndex() const { return _boardIndex * 100 + 101; }  // of its cards after a shuffle
    // Whether two of its cards, given by their places in its list, overlap.
    bool Touch(int place, int other) const;
    void UpdateTouches();  // before asking

    std::string Describe() const override;
    void OnInitialized() override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;

protected:
    StepAction& CreateAction() override;

private:
    struct Known {
        const Card* card = nullptr;
        Vector3 position, rotation;
        bool operator==(const Known&) const = default;
    };

    int _boardIndex = 1;
    std::vector<Known> _known;    // where its cards lay when they were compared
    std::vector<bool> _touches;  // of each place with all before it
};
