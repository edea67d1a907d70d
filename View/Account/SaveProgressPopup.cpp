#include "View/Account/SaveProgressPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "Services/Social/GoogleSignInProvider.h"
#include "View/Account/FacebookSignIn.h"
#include "View/Account/ExternalAccount.h"

COMPONENT(SaveProgressPopup, Popup, btnFacebook, btnGoogle, lblFacebook, lblGoogle, OnFacebookClicked, OnGoogleClicked)

static constexpr ExternalAccount Google{
    .failedEvent = "GoogleSignInFinishedWithError",
    .linkedEvent = "GoogleSignInFinishedWithSuccess",
    .restoreQueryEvent = "GoogleSignInFinishedRestoreQuery",
    .restoredEvent = "GoogleSignInFinishedRestoreSuccess",
    .olderGameTitle = "google_old_account_title",
    .olderGameQuestion = "google_old_account_body",
    .logIn = [] { return GoogleSignInProvider::Instance().SignIn(); },
    .link = [](std::string userId) { return UserModel::Instance().LoginToGoogle(std::move(userId)); },
};

static bool IsGoogleAvailable() {
    return GoogleSignInProvider::Instance().IsInitialized() && UserModel::Instance().DynamicSettings.platformSettings.enabledGoogleSignIn;
}

bool SaveProgressPopup::IsAnyAccountAvailable() { return FacebookManagerWrapper::Instance().IsInitialized() || IsGoogleAvailable(); }

Ref<SaveProgressPopup> SaveProgressPopup::Show() { return FromTemplate<SaveProgressPopup>("UI/Popup/SaveProgressPopup"); }

void SaveProgressPopup::UpdateLabels() {
    auto& user = UserModel::Instance();
    btnGoogle->SetActive(IsGoogleAvailable());
    btnFacebook->SetActive(FacebookManagerWrapper::Instance().IsInitialized());
    lblGoogle->SetTerm(user.HasGoogleId() ? "google_sign_out" : "google_sign_in");
    lblFacebook->SetTerm(user.HasFacebookId() ? "facebook_sign_out" : "facebook_sign_in");
}

// The popup stays open while the player is logging in to an account.
void SaveProgressPopup::Close() {
    bool canClose = !_isSigningIn || PopupManager::Instance().IsRemovingAll();
    if (canClose)
        Popup::Close();
}

// Links the game to the player's Facebook account, or removes the link if there is one.
void SaveProgressPopup::OnFacebookClicked() {
    if (_isSigningIn)
        return;

    if (UserModel::Instance().HasFacebookId()) {
        AnalyticsTracker::LogEvent("FacebookSignOut");
        UserModel::Instance().LogoutToFacebook();
        FacebookManagerWrapper::Instance().LogOut();
        UpdateLabels();
        return;
    }

    _isSigningIn = true;
    FacebookSignIn::SignIn({*this, &SaveProgressPopup::OnSignedIn});
}

// Links the game to the player's Google account, or removes the link if there is one.
void SaveProgressPopup::OnGoogleClicked() {
    if (_isSigningIn)
        return;

    if (UserModel::Instance().HasGoogleId()) {
        AnalyticsTracker::LogEvent("GoogleSignOut");
        UserModel::Instance().LogoutToGoogle();
        GoogleSignInProvider::Instance().Logout();
        UpdateLabels();
        return;
    }

    _isSigningIn = true;
    AnalyticsTracker::LogEvent("GoogleSignInStarted");
    Google.SignIn({*this, &SaveProgressPopup::OnSignedIn});
}

void SaveProgressPopup::OnSignedIn(SignInStatus) {
    _isSigningIn = false;
    UpdateLabels();
}
