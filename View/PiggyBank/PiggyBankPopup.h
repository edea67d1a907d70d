#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

enum class PaymentReason : int32_t;
struct PiggyBankLevel;

// Shows the piggy bank, which collects coins in won levels, and sells it when it is full. Animates the coins that have been added since the
// popup was last open.
class PiggyBankPopup : public Popup {
public:
    Ref<Label> timeLabel, descriptionLabel, progressBarText, buttonText;
    Ref<AtlasImage> piggyBankImage, buttonLockIcon;
    Ref<Slider> progressSlider;

    // Returns an empty Ref if there is no piggy bank.
    static Ref<PiggyBankPopup> Show(PaymentReason paymentReason);
    static std::string GetTimeLabel();  // "23d 4h", and on the last day "23:41:07"
    // Buys the full piggy bank. The shop uses it, too.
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
    int64_t _coinsGoal = 0;
};
