#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

enum class SignInStatus : uint8_t;

// Links the player's game to a Facebook or Google account, so that the player can get it back on another device, or removes the link.
class SaveProgressPopup : public Popup {
public:
    Ref<SceneObject> btnFacebook, btnGoogle;
    Ref<Label> lblFacebook, lblGoogle;

    static Ref<SaveProgressPopup> Show();
    static bool IsAnyAccountAvailable();  // true if the player can log in to Facebook or Google; always false on a desktop

private:
    void OnStart() override { UpdateLabels(); }
    void Close() override;  // does nothing while a sign-in is running
    void UpdateLabels();
    void OnFacebookClicked();
    void OnGoogleClicked();
    void OnSignedIn(SignInStatus status);

    bool _isSigningIn = false;
};
