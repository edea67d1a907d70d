#include "View/Popup/Popup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/ClassName.h"

COMPONENT(Popup, Component, background, rawBackground, mainHolder, fadeBackground, startAnimationAlpha, animationAlpha, animationDuration,
          scaleMainHolder, startScaleAnimation, maxScaleAnimation, Close)

void Popup::OnStarted() {
    if (HasContent())
        Guard("the start of a popup", [&] { OnStart(); });
    StartOpenAnimation();
    AnalyticsTracker::LogEvent("PopupOpen", {{"popupName", ClassNameOf(*this)}});
}

// Dims the screen behind the popup, slowly or at once. `image` covers the whole screen.
void Popup::FadeIn(Ref<Graphic> image) {
    if (!image)
        return;

    image->runsOn = true;  // in a wide window, also covers the space beside the game
    if (!fadeBackground)
        return;

    float finalAlpha = std::min(animationAlpha, image->Alpha());  // the template of a popup can make its image lighter
    image->SetAlpha(startAnimationAlpha);
    TweenExtensions::DOSafeFade(image, finalAlpha, animationDuration);
}

void Popup::StartOpenAnimation() {
    FadeIn(rawBackground);
    FadeIn(background);
    if (scaleMainHolder && mainHolder) {
        mainHolder->SetLocalScale(startScaleAnimation);
        TweenExtensions::DOFullScale(mainHolder, maxScaleAnimation, 0.1f, 0.1f);
    }
}

// Destroys the popup even if one of the steps fails.
void Popup::Close() {
    if (_isClosed)
        return;
    _isClosed = true;

    for (auto image : {Ref<Graphic>(background), Ref<Graphic>(rawBackground)})
        if (image)
            Tween::KillAll(*image);
    if (mainHolder)
        Tween::KillAll(*mainHolder);

    Guard("closing a popup", [&] { PopupManager::Instance().Close(*this); });
    Guard("closing a popup", [&] { OnClose(); });
    AnalyticsTracker::LogEvent("PopupClose", {{"popupName", ClassNameOf(*this)}});
    Object().Destroy();
}

// Keeps the popup open while another scene loads, and closes it afterwards.
Routine Popup::WaitForClose(std::string sceneName) {
    co_await Until([sceneName] { return World::Get().SceneName() == sceneName && !World::Get().IsLoadingScene(); });
    Close();
}
