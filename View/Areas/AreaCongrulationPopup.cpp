#include "View/Areas/AreaCongrulationPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(AreaCongrulationPopup, Popup, titleMask, canvasGroup, characterImage)

void AreaCongrulationPopup::Show() { FromTemplate<AreaCongrulationPopup>("UI/Popup/HomeScreen/AreaCongrulationPopup"); }

void AreaCongrulationPopup::OnStart() {
    AudioManager::Instance().PlaySfx("area_completed_popup");
    StartRoutine(Celebrate());
}

// The title is wiped in from the left, the cat comes from there, too.
Routine AreaCongrulationPopup::Celebrate() {
    constexpr auto Right = [](RectMask& mask) { return mask.padding.right; };
    constexpr auto SetRight = [](RectMask& mask, float right) { mask.padding.right = right; };
    constexpr auto Alpha = [](CanvasGroup& group) { return group.alpha; };
    constexpr auto SetAlpha = [](CanvasGroup& group, float alpha) { group.alpha = alpha; };

    titleMask->padding.right = titleMask->Object().Size().x;
    Tween::Value(titleMask, Right, SetRight, 0.0f, 0.6f);
    auto character = characterImage;
    auto group = character->Find<CanvasGroup>();
    auto place = character->LocalPosition();
    character->SetLocalPosition(place - Vector3{PopupWidth() / 2, 0, 0});
    character->SetLocalRotation({0, 0, -2});
    group->alpha = 0;
    Tween::Value(group, Alpha, SetAlpha, 1.0f, 0.3f).Delay(0.5f);
    Tween::LocalMove(character, place, 0.4f).Delay(0.5f);
    Tween::LocalRotate(character, {}, 0.4f).Delay(0.6f);
    co_await Seconds(2);
    co_await Tween::Value(canvasGroup, Alpha, SetAlpha, 0.0f, 1.0f);
    Close();
}
