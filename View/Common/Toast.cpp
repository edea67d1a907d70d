#include "View/Common/Toast.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Words.h"

COMPONENT(Toast, Component, text)

void Toast::Show(std::string_view message, float seconds, ToastPlace place) {
    static Ref<Toast> shown;
    if (shown)
        shown->Object().Destroy();
    shown = SceneObject::FromTemplate("UI/Common/Toast", World::Get().PersistentRoot())->Get<Toast>();
    shown->text->SetText(std::string(message));
    shown->MoveTo(place);
    shown->StartRoutine(shown->Live(seconds));
}

void Toast::ShowTerm(std::string_view term, float seconds, ToastPlace place) { Show(Words::Translate(term), seconds, place); }

void Toast::ShowNoAnswer(ToastPlace place) { ShowTerm("trouble_no_answer", 3, place); }

// The template places the toast at the bottom. At the top it keeps the same distance from the edge.
void Toast::MoveTo(ToastPlace place) {
    float height = place == ToastPlace::Bottom ? 0 : place == ToastPlace::Middle ? 0.5f : 1;
    Object().SetAnchors({0.5f, height}, {0.5f, height});
    Object().SetAnchoredPosition({0, Object().AnchoredPosition().y * (1 - 2 * height)});
}

Routine Toast::Live(float seconds) {
    Object().SetLocalScale(0);
    co_await Tween::Scale(Object(), 1, 0.2f).Ease(Ease::OutBack);
    co_await Seconds(seconds);
    co_await Tween::Scale(Object(), 0, 0.15f).Ease(Ease::InQuad);
    Object().Destroy();
}
