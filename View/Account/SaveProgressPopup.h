#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

enum class SignInStatus : uint8_t;

// Connects the game to an account outside, so that a new device finds it again, and lets go of it.
class SaveProgressPopup : public Popup {
public:
    Ref<SceneObject> btnFacebook, btnGoogle;
    Ref<Label> lblFacebook, lblGoogle;

    static Ref<SaveProgressPopup> Show();
    static bool IsAnyAccountThere();  // a desktop has none

private:
    void OnStart() override { UpdateLabels(); }
    void Close() override;  // not while somebody signs in
    void UpdateLabels();
    void OnFacebookClicked();
    void OnGoogleClicked();
    void OnSignedIn(SignInStatus status);

    bool _isSigningIn = false;
};
