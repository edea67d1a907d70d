#include "View/Account/FacebookSignIn.h"

#include "Engine/Scene/World.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "Utility/Words.h"
#include "View/Common/Toast.h"
#include "View/Popup/AlertPopup.h"

namespace {
Routine Restore(int64_t oldUserId) {
    Toast::ShowTerm("loading");
    AnalyticsParams users{{"wastedUserId", UserModel::UserId()}, {"restoredUserId", oldUserId}};
    if (co_await UserModel::SwitchAccount(oldUserId)) {
        AnalyticsTracker::LogEvent("FacebookSignInWithRestoreSuccess", users);
        World::Get().LoadScene("LoginScene");
    } else {
        AlertPopup::ShowTrouble(Words::Translate("trouble_account_change"));
    }
}

void AskToRestore(int64_t oldUserId) {
    AnalyticsTracker::LogEvent("FacebookSignInWithRestoreQuery");
    AlertPopup::Show(Words::Translate("facebook_old_account_title"), Words::Translate("facebook_old_account_body"),
                     {PopupManager::Instance(), [oldUserId](bool isYes) {
                          if (isYes)
                              MainThreadUtil::Run(Restore(oldUserId));
                      }});
}

Routine Link(std::shared_ptr<Callback<SignInStatus>> then) {
    auto login = co_await FacebookManagerWrapper::Instance().LogIn();
    SignInResult result;
    if (login.userId.empty()) {
        AnalyticsTracker::LogEvent("FacebookSignInError", {{"error", login.error}});
    } else {
        result = co_await UserModel::Instance().LoginToFacebook(login.userId);
        if (result.status == SignInStatus::Linked)
            AnalyticsTracker::LogEvent("FacebookSignInWithSuccess");
        else if (result.status == SignInStatus::OtherAccount)
            AskToRestore(result.oldUserId);
    }
    (*then)(result.status);
}
}  // namespace

void FacebookSignIn::SignIn(Callback<SignInStatus> then) {
    MainThreadUtil::Run(Link(std::make_shared<Callback<SignInStatus>>(std::move(then))));
}

int FacebookSignIn::CoinsReward() { return DynamicSettingsModel::Instance().DynamicSettings.socialSettings.coinReward; }
bool FacebookSignIn::HasReward() {
    return CoinsReward() > 0 && !TutorialModel::Instance().IsTutorialFinished(TutorialStep::FacebookLike, true);
}
