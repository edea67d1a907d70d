#pragma once

#include "GameMechanics/Mechanics/SliderBox/SliderSettings.h"
#include "GameMechanics/TableElements/HidingElement.h"

// A box around a group of cards, with a lid over one half of it that slides to the other half with every move of the player.
// Nobody can play the cards below the lid. The box is in the table as long as each half holds a card.
class SliderBox final : public HidingElement {
public:
    SliderBox(SolitaireEngine& engine, SliderSettings& settings);

    SliderSettings& SettingsInfo;
    List<Card*, 8> TargetCards;     // that lie in it, or lay there
    SliderBoxStartState OpenState;  // where the lid is

    bool IsHiding(const Card& card) const override;
    void Step();  // the lid slides
    void StepBack() { Step(); }

    std::string Describe() const override;
    void OnInitialized() override;
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    void AddCard(Card& card) override;
    void ForgetCard(Card& card) override { TargetCards.Remove(&card); }
    bool ReportInTable() const override;

private:
    RotatedRect _leftRect, _rightRect;
};
