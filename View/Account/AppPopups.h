#pragma once

#include "View/Popup/Popup.h"

// Asks for a few stars in the store.
class RateMyGamePopup : public Popup {
public:
    static Ref<RateMyGamePopup> Show();

private:
    void OnConfirmClicked();
    void OnLaterClicked();
};

// There is a newer version. Where the old one can't go on, the popup doesn't close.
class UpdateGamePopup : public Popup {
public:
    Ref<SceneObject> btnClose;

    static Ref<UpdateGamePopup> Show(bool isForcedUpdate, Callback<> callback);

private:
    void OnUpdateClicked();
    void OnClose() override { _callback(); }

    Callback<> _callback;
};
