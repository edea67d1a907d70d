#include "View/LiveEvents/LiveEventTutorialComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Log.h"

COMPONENT(LiveEventTutorialComponent, Component, step1, step1Holder, message, step1TapToContinue, localizationKeyPrefix, OnTap)

void LiveEventTutorialComponent::OnCreated() {
    for (auto& child : Object().Children())
        child->SetActive(false);
}

// Shows the next message of a tutorial until the player taps it. Ignores taps in the first second and a half, so that the player reads it.
Routine LiveEventTutorialComponent::ShowNextStep() {
    Finally hideMessage([this] { step1->SetActive(false); });
    ++_currentStep;
    step1->SetActive(true);
    step1Holder->SetLocalScale(0);
    message->SetTerm(Compose(localizationKeyPrefix, _currentStep));
    step1TapToContinue->SetAlpha(0);

    TweenExtensions::DOFullScale(step1Holder, Vector3::All(1.1f), 0.2f, 0.1f);
    co_await Seconds(1);
    co_await TweenExtensions::DOSafeFade(step1TapToContinue, 1, 0.5f);

    _tap = false;
    co_await Until([this] { return _tap; });
    co_await Tween::Scale(step1Holder, 1.1f, 0.2f);
    co_await Tween::Scale(step1Holder, 0, 0.25f);
}
