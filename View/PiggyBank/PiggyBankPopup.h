#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

enum class PaymentReason : int32_t;
struct PiggyBankLevel;

// The pig with what is in it. It shows what has come in since it was last seen; a full one is sold.
class PiggyBankPopup : public Popup {
public:
    Ref<Label> timeLabel, descriptionLabel, progressBarText, buttonText;
    Ref<AtlasImage> piggyBankImage, buttonLockIcon;
    Ref<Slider> progressSlider;

    // None while nobody knows of a pig.
    static Ref<PiggyBankPopup> Show(PaymentReason paymentReason);
    static std::string GetTimeLabel();  // "23d 4h", and on the last day "23:41:07"
    // Sells the full pig, here and in the shop.
    static void StartPurchaseFlow(PaymentReason paymentReason);

private:
    void OnStart() override;
    void Initialize(PaymentReason paymentReason);
    void UpdateTime();
    void ShowCoins(int64_t coins);
    void OpenLock();
    void OnBuyButtonClick() { StartPurchaseFlow(_paymentReason); }
    void OnInfoButtonClicked();
    void OnPigBought(const PiggyBankLevel& pig);

    PaymentReason _paymentReason{};
    int64_t _goal = 0;
};
