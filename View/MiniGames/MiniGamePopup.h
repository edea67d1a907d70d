#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/UnseenGifts.h"

// The table of a game: how long it stays, and what there is to play with. The model is ahead of what is shown: whoever closes the
// popup in the middle of a move loses nothing, sees what was won, and finds the truth the next time.
class MiniGamePopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> timerLabel, energyLabel;
    Ref<AtlasImage> energyIcon;
    Ref<SceneObject> currencyHolder, btnInfo;
    TemplateRef tutorial;
    std::string currencyTerm;  // says what the currency is for
    UnseenGifts unseenGifts;   // of the move that is being shown

protected:
    bool HasContent() const override { return Game().HasEvent(); }
    void OnStart() override;
    void OnClose() override { unseenGifts.Show(); }
    virtual MiniGameModel& Game() const = 0;

    virtual void ShowCurrency();
    virtual bool IsCompleted() const { return false; }  // the time no longer matters then
    void ShowPaid();  // one less, and "-1" rises from it

private:
    void ShowTime();
    void OnInfoClicked();
    void OnCurrencyClicked();
};
