#include "View/Level/Mechanics/WindowBlinds/WindowBlindsViewRenderer.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/UserActions/BaseUserAction.h"
#include "Services/Audio/AudioManager.h"

#include <algorithm>

COMPONENT(WindowBlindsViewRenderer, TableViewRenderer, fall, slats, cord, counterLabel)

void WindowBlindsViewRenderer::Initialize() {
    Object().SetSize(Data->SettingsInfo.Size);
    slats->Object().SetSize(Data->SettingsInfo.Size);
}

void WindowBlindsViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
    MoveSlats(/*isOpen=*/true, 0, 0);
}

void WindowBlindsViewRenderer::FlyIn(float delay) {
    TweenExtensions::DOFullScale(Object(), {1.1f, 1.1f, 1}, 0.4f, 0.1f, delay);
    MoveSlats(Data->BlindsOpen(), 0.6f, delay + 0.4f);
}

// Finds out how long the blinds have to wait before they move. Otherwise they might close in front of a card that is just leaving because
// of this move or its follow-up moves.
void WindowBlindsViewRenderer::OnBeforeStartViewAction(BaseUserAction& action) {
    if (action.IsChildAction())
        return;

    float secondsUntilLastCardLeaves = 0;
    for (auto* cover : Data->Covers) {
        float secondsUntilCardLeaves = action.SecondsCardStaysVisible(*cover->MyCard);
        secondsUntilLastCardLeaves = std::max(secondsUntilLastCardLeaves, secondsUntilCardLeaves);
    }

    float secondsForFollowUps = 0.05f * static_cast<float>(action.AutoCompleteActions.size());  // the more there are, the longer it takes
    _delayOfNextMovement = secondsUntilLastCardLeaves + secondsForFollowUps;

    // If the player has just chosen this card for a booster, the blinds are still open for the choice. OnHideBoosterInfo() closes them at
    // this time.
    bool isCardLeaving = secondsUntilLastCardLeaves > 0;
    if (isCardLeaving)
        _earliestClosingTime = Time::Now() + _delayOfNextMovement;
}

// The blinds hang in front of some cards, and open and close by themselves after some moves. They disappear with the last card.
void WindowBlindsViewRenderer::UpdateView() {
    counterLabel->SetText(std::to_string(Data->Counter()));
    float delay = _delayOfNextMovement;
    _delayOfNextMovement = 0;

    State now{Data->BlindsOpen(), Data->InTable()};
    auto previous = _shownState;
    _shownState = now;
    if (!previous) {  // the first call: no animation
        Object().SetLocalScale(now.isShown ? 1 : 0);
        MoveSlats(now.isOpen, 0, 0);
        return;
    }

    if (now.isShown != previous->isShown) {
        Tween::KillAll(Object());
        Tween::Scale(Object(), now.isShown ? 1 : 0, 0.2f).Delay(now.isShown ? 0 : delay);
    }
    if (now.isOpen != previous->isOpen) {
        SwingCord(delay);
        if (!_isChoosingTarget)  // otherwise the slats stay open until OnHideBoosterInfo()
            MoveSlats(now.isOpen, 0.3f, delay);
    }
}

// Lets the blinds down, or pulls them up. The slats themselves don't move: `fall` shows more or less of them.
void WindowBlindsViewRenderer::MoveSlats(bool isOpen, float duration, float delay) {
    auto size = Data->SettingsInfo.Size;
    if (isOpen)
        size.y = 0;
    slats->takesTouches = !isOpen;  // so that the cards behind closed blinds can't be tapped
    Tween::KillAll(*fall);
    if (duration > 0)
        Tween::Size(fall, size, duration).Delay(delay);
    else
        fall->SetSize(size);
}

// The cord swings whenever the blinds open or close, as if it was pulled.
void WindowBlindsViewRenderer::SwingCord(float delay) {
    auto playSound = [this] {
        AudioManager::Instance().PlaySfx(Data->BlindsOpen() ? "Level/windows_blinds_open" : "Level/windows_blinds_closed");
    };

    Tween::KillAll(*cord);
    auto swing = Tween::Sequence().On(*cord);
    swing.AppendInterval(delay);
    swing.AppendCallback({*this, playSound});
    swing.Append(Tween::LocalRotate(cord, {0, 0, 10}, 0.2f));
    swing.Append(Tween::LocalRotate(cord, {0, 0, -10}, 0.3f));
    swing.Append(Tween::LocalRotate(cord, {}, 0.2f));
}

// The player chooses a card for a booster. The blinds open meanwhile, so that all cards can be seen.
void WindowBlindsViewRenderer::OnShownBoosterInfo() {
    _isChoosingTarget = true;
    _earliestClosingTime = 0;
    MoveSlats(/*isOpen=*/true, 0, 0);
}

// The blinds return to their real state. If the booster is just removing a card behind them, they wait until the card has left.
void WindowBlindsViewRenderer::OnHideBoosterInfo() {
    _isChoosingTarget = false;
    double remainingWait = std::max(0.0, _earliestClosingTime - Time::Now());
    MoveSlats(Data->BlindsOpen(), 0.3f, static_cast<float>(remainingWait));
}
