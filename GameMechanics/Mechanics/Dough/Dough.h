#pragma once

#include "GameMechanics/Mechanics/Dough/DoughSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/DeadEndCheck.h"
#include "GameMechanics/TableElements/TableElement.h"

// A sheet of dough below a group of cards. With every move of the player it shrinks by a step and pulls its cards towards its middle;
// after some steps it returns to its full size. The dough leaves the table with its last card.
class Dough final : public TableElement, public IRestacksCards {
public:
    Dough(SolitaireEngine& engine, DoughSettings& settings);

    DoughSettings& SettingsInfo;
    List<Card*, 8> MyCards;  // in drawing order
    int Counter;             // steps left before it returns to its full size
    float RetreatSize = 0;   // how far it has shrunk; SettingsInfo.RetreatSize is the size of one step

    Vector2 GetSizeDiff() const;
    Vector3 CalculateCardPosition(Card& card) const;
    void OnPlay();

    std::string Describe() const override;
    void OnInitialized() override;
    bool IgnoreForWinCondition() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override;

protected:
    bool ReportInTable() const override;

private:
    struct Home {
        int32_t id;
        Vector3 position;
    };

    bool RectContainsElement(TableElement& element);
    void AddCard(Card& card);
    std::optional<Vector3> FindOriginalPosition(int32_t card) const;
    void UpdateSiblingIndex();
    // Each dough has its own range in the drawing order (CardIndex). Returns the number of its lowest card.
    int LowestCardIndex() const { return _doughIndex * 100 + 102; }

    Vector2 _shrinkDirection;
    std::vector<Home> _originalCardPositions;
    int _doughIndex = 1;  // numbers the doughs of a level, from 1
};
