#include "View/Popup/StartLevelPopup/PowerUpInfosPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(PowerUpInfosPopup, Popup, tapToContinue, title, OnClick)

Ref<PowerUpInfosPopup> PowerUpInfosPopup::Show() { return FromTemplate<PowerUpInfosPopup>("UI/Popup/PowerUpInfosPopup"); }

void PowerUpInfosPopup::OnStart() {
    tapToContinue->SetAlpha(0);
    StartRoutine(ShowTexts());
}

Routine PowerUpInfosPopup::ShowTexts() {
    title->PlayAnimation();
    TweenExtensions::DOSafeFade(tapToContinue, 1, 0.6f).Delay(0.4f);
    co_await NextFrame();
    _canClose = true;
}

void PowerUpInfosPopup::OnClick() {
    if (_canClose)
        Close();
}
