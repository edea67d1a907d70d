#pragma once

#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"

// Explains all power-ups.
class PowerUpInfosPopup : public Popup {
public:
    Ref<Label> tapToContinue;
    Ref<FancyTitle> title;

    static Ref<PowerUpInfosPopup> Show();

private:
    void OnStart() override;
    Routine ShowTexts();
    void OnClick();

    bool _canClose = false;
};
