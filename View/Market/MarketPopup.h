#pragma once

#include "Engine/Templates/Template.h"
#include "Features/Market/MarketModel.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

// All stalls of the market, three tiers below each other. Still open at its end, it still sells.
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

    const bool _isOpen = MarketModel::Instance().Show();  // when home is loaded; after its end the button stays, without a time
};
