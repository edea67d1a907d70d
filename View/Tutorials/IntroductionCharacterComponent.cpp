#include "View/Tutorials/IntroductionCharacterComponent.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Words.h"
#include "View/Popup/PopupManager.h"
#include "View/Tutorials/TansyController.h"
#include "View/Tutorials/TutorialHighlight.h"

COMPONENT(IntroductionCharacterComponent, Component, bgImage, imgCharacter, textHolder, txtCloud, tapToContinue, side)

Ref<IntroductionCharacterComponent> IntroductionCharacterComponent::Make(std::string_view path, Ref<SceneObject> holder) {
    return SceneObject::FromTemplate(path, holder)->Get<IntroductionCharacterComponent>();
}

// Tansy, the guide, walks in from one side and waves. Then a speech bubble with the text appears.
Routine IntroductionCharacterComponent::Speak(std::string term) {
    txtCloud->SetText(Words::Translate(term));
    textHolder->SetLocalScale(0);
    if (tapToContinue)
        tapToContinue->SetAlpha(0);

    if (bgImage) {
        float dimmedAlpha = bgImage->Alpha();
        bgImage->SetAlpha(0);
        TweenExtensions::DOSafeFade(bgImage, dimmedAlpha, 0.4f);
    }
    if (imgCharacter) {
        auto& tansy = imgCharacter->Object();
        auto place = tansy.LocalPosition();
        tansy.SetLocalPosition(place + Vector3{side * World::Get().ScreenSize().x, 0, 0});
        co_await Tween::LocalMove(tansy, place, 0.6f);
        imgCharacter->Wave();
        imgCharacter->Speak(2.5f);
    }
    co_await TweenExtensions::DOFullScale(textHolder, Vector3::All(1.1f), 0.2f, 0.1f);
}

// Asks for a tap, and waits for it. Ignores earlier taps, because the player hasn't read the text yet: the title screen opens the first
// level by itself after some seconds, and the player may still be tapping its Play button. Also ignores taps while a popup is open, because
// they belong to the popup.
Routine IntroductionCharacterComponent::WaitForTap() {
    co_await Seconds(1);
    TweenExtensions::DOSafeFade(tapToContinue, 1, 0.6f);
    auto isTapped = TutorialHighlight::TapAnywhere();  // a function that returns whether there was a tap since now
    co_await Until([&isTapped] {
        if (PopupManager::Instance().NumOfPopups() > 0)
            isTapped = TutorialHighlight::TapAnywhere();  // forgets earlier taps
        return isTapped();
    });
    TweenExtensions::DOSafeFade(bgImage, 0, 0.3f);
}

// Tansy and her speech bubble leave on the side from which they came.
void IntroductionCharacterComponent::Hide() {
    Vector3 away{side * World::Get().ScreenSize().x, 0, 0};
    if (imgCharacter)
        Tween::LocalMove(imgCharacter->Object(), imgCharacter->Object().LocalPosition() + away, 0.3f);
    Tween::LocalMove(textHolder, textHolder->LocalPosition() + away, 0.3f).OnComplete({*this, [this] { Object().Destroy(); }});
}
