#include "View/Account/FacebookSignIn.h"

#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "View/Account/ExternalAccount.h"

void FacebookSignIn::SignIn(Callback<SignInStatus> then) {
    static constexpr ExternalAccount Account{
        .failedEvent = "FacebookSignInError",
        .linkedEvent = "FacebookSignInWithSuccess",
        .restoreQueryEvent = "FacebookSignInWithRestoreQuery",
        .restoredEvent = "FacebookSignInWithRestoreSuccess",
        .olderGameTitle = "facebook_old_account_title",
        .olderGameQuestion = "facebook_old_account_body",
        .logIn = [] { return FacebookManagerWrapper::Instance().LogIn(); },
        .link = [](std::string userId) { return UserModel::Instance().LoginToFacebook(std::move(userId)); },
    };
    Account.SignIn(std::move(then));
}

int FacebookSignIn::CoinsReward() { return DynamicSettingsModel::Instance().DynamicSettings.socialSettings.coinReward; }
bool FacebookSignIn::HasReward() {
    auto& pageUrl = DynamicSettingsModel::Instance().DynamicSettings.socialSettings.facebookLink;
    return CoinsReward() > 0 && !pageUrl.empty() && !TutorialModel::Instance().IsTutorialFinished(TutorialStep::FacebookLike, true);
}
