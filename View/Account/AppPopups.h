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

// Tells the player that there is a newer version and leads to the store. A forced update leaves no way to
// close the popup. Calls the callback when it closes.
class UpdateGamePopup : public Popup {
public:
    Ref<SceneObject> btnClose;

    static Ref<UpdateGamePopup> Show(bool isForcedUpdate, Callback<> callback);

private:
    void OnUpdateClicked();
    void OnClose() override { _callback(); }

    Callback<> _callback;
};
