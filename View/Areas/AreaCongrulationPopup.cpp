#include "View/Areas/AreaCongrulationPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(AreaCongrulationPopup, Popup, titleMask, canvasGroup, characterImage)

void AreaCongrulationPopup::Show() { FromTemplate<AreaCongrulationPopup>("UI/Popup/HomeScreen/AreaCongrulationPopup"); }

void AreaCongrulationPopup::OnStart() {
    AudioManager::Instance().PlaySfx("area_completed_popup");
    StartRoutine(Celebrate());
}

// Reveals the title from left to right, and slides in the cat from the left.
Routine AreaCongrulationPopup::Celebrate() {
    auto finalPadding = titleMask->padding;
    titleMask->padding.right = titleMask->Object().Size().x;
    TweenExtensions::DoPadding(titleMask, finalPadding, 0.6f);

    auto character = characterImage;
    auto characterGroup = character->Find<CanvasGroup>();
    auto finalPosition = character->LocalPosition();
    character->SetLocalPosition(finalPosition - Vector3{PopupWidth() / 2, 0, 0});
    character->SetLocalDegrees({0, 0, -2});
    characterGroup->alpha = 0;
    TweenExtensions::DoGroupFade(characterGroup, 1, 0.3f).Delay(0.5f);
    Tween::LocalMove(character, finalPosition, 0.4f).Delay(0.5f);
    Tween::LocalRotate(character, {}, 0.4f).Delay(0.6f);

    co_await Seconds(2);
    co_await TweenExtensions::DoGroupFade(canvasGroup, 0, 1);
    Close();
}
