#pragma once

#include "Engine/Templates/Template.h"
#include "Features/Market/MarketModel.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

// Shows the market, a temporary offer of single items in three tiers. If this popup is still open when the market ends, the player can
// still buy.
class MarketPopup : public Popup {
public:
    Ref<Label> lblTime, lblCoins;
    Ref<SceneObject> rewardsHolder;
    TemplateRef marketRewardRenderer;

    static Ref<MarketPopup> Show();

private:
    void OnStart() override;
    void ShowTime();
    void ShowCoins();
    Routine ShowBought(MarketReward item);
};

class MarketBtnController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { MarketPopup::Show(); }

    // Whether the market was open when home was loaded. If the market ends later, the button stays, without a time.
    const bool _isOpen = MarketModel::Instance().Show();
};
