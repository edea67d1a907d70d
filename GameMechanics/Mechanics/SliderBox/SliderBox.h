#pragma once

#include "GameMechanics/Mechanics/SliderBox/SliderSettings.h"
#include "GameMechanics/TableElements/HidingElement.h"

// A box around a group of cards. Its lid covers one half of the box and slides to the other half with every move of the player. The cards
// below the lid can't be played. The box is in the table as long as each half contains a card.
class SliderBox final : public HidingElement {
public:
    SliderBox(SolitaireEngine& engine, SliderSettings& settings);

    SliderSettings& SettingsInfo;
    List<Card*, 8> TargetCards;     // its cards, including those that have left the table
    SliderBoxStartState OpenState;  // the half that the lid covers

    bool IsHiding(const Card& card) const override;
    void Step();  // slides the lid to the other half
    void StepBack() { Step(); }

    std::string Describe() const override;
    void OnInitialized() override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    void AddCard(Card& card) override;
    void RemoveCard(Card& card) override { TargetCards.Remove(&card); }
    bool ReportInTable() const override;

private:
    RotatedRect _leftRect, _rightRect;
};
