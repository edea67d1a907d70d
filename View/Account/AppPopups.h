#pragma once

#include "View/Popup/Popup.h"

// Asks the player to rate the game in the app store.
class RateMyGamePopup : public Popup {
public:
    static Ref<RateMyGamePopup> Show();

private:
    void OnConfirmClicked();
    void OnLaterClicked();
};

// Tells the player that there is a newer version of the game, with a button that opens the app store. The popup of a forced update has no
// close button. Calls the callback when the popup closes.
class UpdateGamePopup : public Popup {
public:
    Ref<SceneObject> btnClose;

    static Ref<UpdateGamePopup> Show(bool isForcedUpdate, Callback<> callback);

private:
    void OnUpdateClicked();
    void OnClose() override { _callback(); }

    Callback<> _callback;
};
