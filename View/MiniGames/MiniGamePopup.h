#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/UnseenGifts.h"

// Base of the popups in which the player plays a mini game. Shows the time that is left, and the currency that
// pays for moves. The model makes a move before it is animated. So a player who closes the popup during an
// animation loses nothing, and sees the gifts in another popup.
class MiniGamePopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> timerLabel, energyLabel;
    Ref<AtlasImage> energyIcon;
    Ref<SceneObject> currencyHolder, btnInfo;
    TemplateRef tutorial;
    std::string currencyTerm;  // explains the currency
    UnseenGifts unseenGifts;   // gifts of the move that is being animated

protected:
    bool HasContent() const override { return Game().HasEvent(); }
    void OnStart() override;
    void OnClose() override { unseenGifts.Show(); }
    virtual MiniGameModel& Game() const = 0;

    virtual void ShowCurrency();
    virtual bool IsCompleted() const { return false; }  // true when nothing is left to play; then the time isn't shown
    void ShowSpentCurrency();  // shows the currency after a move, with a "-1" that rises from it

private:
    void ShowTime();
    void OnInfoClicked();
    void OnCurrencyClicked();
};
