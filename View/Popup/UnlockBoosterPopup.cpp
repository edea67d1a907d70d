#include "View/Popup/UnlockBoosterPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Wallet/WalletData.h"
#include "Utility/Log.h"
#include "Utility/Words.h"

COMPONENT(UnlockBoosterPopup, Popup, titleLabel, descriptionLabel, packAmount, iconImage, OnClick)

// Tells the player which booster, a tool for levels, was unlocked.
Ref<UnlockBoosterPopup> UnlockBoosterPopup::Show(const BoosterItem& item) {
    auto popup = FromTemplate<UnlockBoosterPopup>("UI/Popup/UnlockBoosterPopup");
    int number = static_cast<int>(item.RewardType);  // sprites and texts have this number in their names
    popup->titleLabel->SetText(item.LocalizedName());
    popup->descriptionLabel->SetText(Words::Translate(Compose("Boosters/buy_booster_description_", number)));
    popup->packAmount->SetText(Compose("x", item.Amount));
    popup->packAmount->Object().SetActive(item.Amount > 1);
    popup->iconImage->SetSprite(Compose("deck_card_", number));
    return popup;
}
