#include "View/LuckyMail/LuckyMailHome.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Words.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/LiveEvents/EventTime.h"
#include "View/LiveEvents/LiveEventPopups.h"
#include "View/LuckyMail/LuckyMailPopup.h"
#include "View/Shop/ShopPopup.h"

COMPONENT(LuckyMailEntryController, EventIcon, mailBoxView)
COMPONENT(LuckyMailRerunPopup, Popup, timeLabel, lblPrice, OnClick)

static LuckyMailModel& Mail() { return LuckyMailModel::Instance(); }

void LuckyMailEntryController::OnCreated() {
    EventIcon::OnCreated();
    Mail().OnClaimed.Subscribe(*this, [this] { Refresh(); });
}

// Updates the icon each second. The event may end meanwhile.
void LuckyMailEntryController::Refresh() {
    EventIcon::Refresh();
    bool hasJustEnded = !_isOver && Mail().IsFinished();
    if (hasJustEnded) {
        _isOver = true;
        NotificationBadge::Find(BadgeType::LuckyMail)->Signal();  // removes the dot from the icon, because the event is over
    }
}

// Returns the text below the icon, or nothing to hide the icon. Until the player has played the first run, which is free, the text asks to
// open the letters. Afterwards it is the remaining time. If the event ends while the player is at home, the icon stays and says so.
std::optional<std::string> LuckyMailEntryController::FindTimeLabel() const {
    if (!Mail().IsActive() || _wasOverWhenHomeLoaded)  // IsActive(): there is an event, even if it is over
        return std::nullopt;
    if (Mail().ShowPreview())
        return GetUnlockLabel(Mail().Info()->UnlockLevel);
    if (!Mail().IsUnlocked())
        return std::nullopt;
    if (Mail().HasClaimedAny() || Mail().IsFinished())
        return GetEventTimeLabel(Mail().Info()->EndTimestamp);
    return Words::Translate("LuckyMail/lucky_mail_open");
}

bool LuckyMailEntryController::IsAnnounced() const { return Mail().ShowPreview(); }

// Starts the first run of the event, which is free, or offers another one for coins.
void LuckyMailEntryController::OnClick() {
    if (Mail().IsFinished())
        Toast::ShowTerm("timer_expired");
    else if (Mail().ShowPreview())
        LiveEventPreviewPopup::Show("UI/LuckyMail/LuckyMailPreviewPopup", Mail().Info()->UnlockLevel);
    else if (Mail().HasClaimedAny())
        LuckyMailRerunPopup::Show();
    else
        LuckyMailPopup::Show();
}

// Offers another run of the Lucky Mail for coins. From now on, the icon has no dot, because the player knows this offer.
void LuckyMailRerunPopup::OnStart() {
    TutorialModel::Instance().FinishTutorial(TutorialStep::LuckyMailRerun, true);
    NotificationBadge::Find(BadgeType::LuckyMail)->Signal();
    lblPrice->SetText(ShopUtil::GetCoinAmountLabel(Mail().Info()->RerunCost));
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &LuckyMailRerunPopup::OnSecondPassed);
    OnSecondPassed();
}

// Updates the remaining time. Closes the popup when the event is over, because then no run can be bought.
void LuckyMailRerunPopup::OnSecondPassed() {
    if (Mail().CanClaim())
        timeLabel->SetText(GetEventTimeLabel(Mail().Info()->EndTimestamp));
    else
        Close();
}

// Starts another run, which LuckyMailPopup pays for, or opens the shop if the player lacks the coins.
void LuckyMailRerunPopup::OnClick() {
    if (WalletModel::Instance().Coins() < Mail().Info()->RerunCost) {
        ShopPopup::Show(PaymentReason::LuckyMailRerun);
        return;
    }

    Close();
    LuckyMailPopup::Show();
}
