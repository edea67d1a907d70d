#include "View/Account/ExternalAccount.h"

#include "Engine/Scene/World.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Words.h"
#include "View/Common/Toast.h"
#include "View/Popup/AlertPopup.h"

namespace {
Routine Restore(const ExternalAccount* account, int64_t oldUserId) {
    Toast::ShowTerm("loading");
    AnalyticsParams users{{"wastedUserId", UserModel::UserId()}, {"restoredUserId", oldUserId}};
    if (co_await UserModel::SwitchAccount(oldUserId)) {
        AnalyticsTracker::LogEvent(account->restoredEvent, users);
        World::Get().LoadScene("LoginScene");
    } else {
        AlertPopup::ShowTrouble(Words::Translate("trouble_account_change"));
    }
}

void AskToRestore(const ExternalAccount* account, int64_t oldUserId) {
    AnalyticsTracker::LogEvent(account->restoreQueryEvent);
    AlertPopup::Show(Words::Translate(account->olderGameTitle), Words::Translate(account->olderGameQuestion),
                     {PopupManager::Instance(), [account, oldUserId](bool isYes) {
                          if (isYes)
                              MainThreadUtil::Run(Restore(account, oldUserId));
                      }});
}

Routine Link(const ExternalAccount* account, std::shared_ptr<Callback<SignInStatus>> then) {
    auto login = co_await account->logIn();
    SignInResult result;
    if (login.userId.empty()) {
        AnalyticsTracker::LogEvent(account->failedEvent, {{"error", login.error}});
    } else {
        result = co_await account->link(login.userId);
        if (result.status == SignInStatus::Linked)
            AnalyticsTracker::LogEvent(account->linkedEvent);
        else if (result.status == SignInStatus::OtherAccount)
            AskToRestore(account, result.oldUserId);
    }
    (*then)(result.status);
}
}  // namespace

void ExternalAccount::SignIn(Callback<SignInStatus> then) const {
    MainThreadUtil::Run(Link(this, std::make_shared<Callback<SignInStatus>>(std::move(then))));
}
