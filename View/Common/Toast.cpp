#include "View/Common/Toast.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Words.h"

COMPONENT(Toast, Component, text)

void Toast::Show(std::string_view message, float seconds) {
    static Ref<Toast> shown;
    if (shown)
        shown->Object().Destroy();
    shown = SceneObject::FromTemplate("UI/Common/Toast", World::Get().PersistentRoot())->Get<Toast>();
    shown->text->SetText(std::string(message));
    shown->StartRoutine(shown->Live(seconds));
}

void Toast::ShowTerm(std::string_view term, float seconds) { Show(Words::Translate(term), seconds); }

Routine Toast::Live(float seconds) {
    Object().SetLocalScale(0);
    co_await Tween::Scale(Object(), 1, 0.2f).Ease(Ease::OutBack);
    co_await Seconds(seconds);
    co_await Tween::Scale(Object(), 0, 0.15f).Ease(Ease::InQuad);
    Object().Destroy();
}
