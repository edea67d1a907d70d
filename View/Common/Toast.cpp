#include "View/Common/Toast.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Words.h"

COMPONENT(Toast, Component, text)

// Shows a short message, which replaces the previous one.
void Toast::Show(std::string_view message, float seconds, ToastPlace place) {
    static Ref<Toast> toast;
    if (toast)
        toast->Object().Destroy();

    toast = SceneObject::FromTemplate("UI/Common/Toast", World::Get().PersistentRoot())->Get<Toast>();
    toast->text->SetText(std::string(message));
    toast->MoveTo(place);
    toast->StartRoutine(toast->AppearAndDisappear(seconds));
}

void Toast::ShowTerm(std::string_view term, float seconds, ToastPlace place) { Show(Words::Translate(term), seconds, place); }

void Toast::ShowNoAnswer(ToastPlace place) { ShowTerm("trouble_no_answer", 3, place); }

// The template places the toast at the bottom. At the top it keeps the same distance from the edge.
void Toast::MoveTo(ToastPlace place) {
    float height = 0;  // from 0 at the bottom of the screen to 1 at the top
    if (place == ToastPlace::Middle)
        height = 0.5f;
    else if (place == ToastPlace::Top)
        height = 1;

    Object().SetAnchors({0.5f, height}, {0.5f, height});
    Object().SetAnchoredPosition({0, Object().AnchoredPosition().y * (1 - 2 * height)});
}

Routine Toast::AppearAndDisappear(float seconds) {
    Object().SetLocalScale(0);
    co_await Tween::Scale(Object(), 1, 0.2f).Ease(Ease::OutBack);
    co_await Seconds(seconds);
    co_await Tween::Scale(Object(), 0, 0.15f).Ease(Ease::InQuad);
    Object().Destroy();
}
