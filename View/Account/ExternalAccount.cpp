#include "View/Account/ExternalAccount.h"

#include "Engine/Scene/World.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Words.h"
#include "View/Common/Toast.h"
#include "View/Popup/AlertPopup.h"

namespace {
// Replaces the game on this device by an older one of the same player, and logs in again.
Routine SwitchToOldGame(const ExternalAccount* account, int64_t oldUserId) {
    Toast::ShowTerm("loading");
    AnalyticsParams userIds{{"wastedUserId", UserModel::UserId()}, {"restoredUserId", oldUserId}};  // the current id changes below

    bool isSwitched = co_await UserModel::SwitchAccount(oldUserId);
    if (!isSwitched) {
        AlertPopup::ShowError(Words::Translate("trouble_account_change"));
        co_return;
    }

    AnalyticsTracker::LogEvent(account->restoredEvent, userIds);
    World::Get().LoadScene("LoginScene");
}

// The account belongs to an older game of the player, for example from a lost phone. Asks whether to continue that one.
void AskToSwitchToOldGame(const ExternalAccount* account, int64_t oldUserId) {
    AnalyticsTracker::LogEvent(account->restoreQueryEvent);
    auto onAnswer = [account, oldUserId](bool isYes) {
        if (isYes)
            MainThreadUtil::Run(SwitchToOldGame(account, oldUserId));
    };
    AlertPopup::Show(Words::Translate(account->olderGameTitle), Words::Translate(account->olderGameQuestion),
                     {PopupManager::Instance(), onAnswer});
}

// The player logs in to the account in a window of Facebook or Google. Then links the account to the game on this device.
Routine LogInAndLink(const ExternalAccount* account, std::shared_ptr<Callback<SignInStatus>> then) {
    auto login = co_await account->logIn();

    SignInResult result;
    if (login.userId.empty()) {
        AnalyticsTracker::LogEvent(account->failedEvent, {{"error", login.error}});
    } else {
        result = co_await account->link(login.userId);
        if (result.status == SignInStatus::Linked)
            AnalyticsTracker::LogEvent(account->linkedEvent);
        else if (result.status == SignInStatus::OtherAccount)
            AskToSwitchToOldGame(account, result.oldUserId);
    }

    (*then)(result.status);
}
}  // namespace

void ExternalAccount::SignIn(Callback<SignInStatus> then) const {
    MainThreadUtil::Run(LogInAndLink(this, std::make_shared<Callback<SignInStatus>>(std::move(then))));
}
