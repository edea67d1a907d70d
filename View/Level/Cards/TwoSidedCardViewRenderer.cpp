#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/Cards/CardAnimations.h"

#include <cmath>
#include <numbers>

COMPONENT(TwoSidedCardViewRenderer, CardViewRenderer, cardBack, faceHolder, canvasGroup)

// Turns the card over if it lies face down. In any case, effects on the card such as ice become visible, unless a move animates the card.
void TwoSidedCardViewRenderer::TurnFaceUp(float duration, float delay) {
    if (!_isUp) {
        _isUp = true;
        auto onTurned = [this] {
            if (Data && Data->InTable())
                OnTurnedFaceUp();
        };
        _flip.Kill();
        _flip = TurnCard(duration, delay, cardBack->Object(), faceHolder, {*this, onTurned});
    }

    ShowEffectsOnFaceUp(/*shouldIgnore=*/IsAnimatedByMove());
}

void TwoSidedCardViewRenderer::TurnFaceDown(float duration, float delay) {
    if (_isUp) {
        _isUp = false;
        _flip.Kill();
        _flip = TurnCard(duration, delay, faceHolder, cardBack->Object(), nullptr);
    }
    ShowEffectsOnFaceDown(/*shouldIgnore=*/IsAnimatedByMove());
}

// Shows the front or the back of the card at once, without turning it over.
void TwoSidedCardViewRenderer::ShowSide(bool isUp) {
    _flip.Kill();
    _isUp = isUp;

    Ref<SceneObject> back = cardBack->Object();
    auto& shownSide = isUp ? faceHolder : back;
    auto& hiddenSide = isUp ? back : faceHolder;
    shownSide->SetLocalRotation({});
    shownSide->SetActive(true);
    hiddenSide->SetActive(false);
}

void TwoSidedCardViewRenderer::TurnFaceUpInstant() {
    if (_isUp)
        return;
    ShowSide(/*isUp=*/true);
    ShowEffectsOnFaceUp(/*shouldIgnore=*/IsAnimatedByMove());
}

void TwoSidedCardViewRenderer::TurnFaceDownInstant() {
    if (!_isUp)
        return;
    ShowSide(/*isUp=*/false);
    ShowEffectsOnFaceDown(/*shouldIgnore=*/IsAnimatedByMove());
}

// If the card was turning over as part of a flight, the stopped flight has left it half turned. Then shows the correct side at once. A turn
// that isn't part of a flight continues.
void TwoSidedCardViewRenderer::StopMoving() {
    CardViewRenderer::StopMoving();
    if (!_flip.IsPlaying())
        ShowSide(_isUp);
}

// The player has drawn this card: it flies to the waste pile and turns face up. A card that already lies face up flies without turning
// over.
void TwoSidedCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    Object().SetParent(target);
    _flip.Kill();
    constexpr bool IsReverse = false;
    if (_isUp)
        CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), IsReverse);
    else
        CardAnimations::MoveTwoSidedCardFromStockToWasteAnimation(*this, target->Position(), faceHolder, cardBack->Object(), IsReverse);
    _isUp = true;

    // Ice and other effects on the card become visible, too. Does nothing if another move has paused the updates of this card
    // (IgnoreViewUpdates).
    ShowEffectsOnFaceUp(/*shouldIgnore=*/IsAnimatedByMove());
}

// Shows the undo of a draw: the card flies back to the stock and turns face down.
void TwoSidedCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    _flip.Kill();
    if (_isUp)
        CardAnimations::MoveTwoSidedCardFromStockToWasteAnimation(*this, position, faceHolder, cardBack->Object(), /*isReverse=*/true);
    _isUp = false;
    ShowEffectsOnFaceDown(/*shouldIgnore=*/IsAnimatedByMove());
}

float TwoSidedCardViewRenderer::VisibleWidth() const {
    auto side = faceHolder->IsActiveSelf() ? faceHolder : Ref<SceneObject>(cardBack->Object());
    return std::abs(std::cos(side->LocalRotation().Degrees().y * std::numbers::pi_v<float> / 180));
}

void TwoSidedCardViewRenderer::UpdateEventTriggerState(bool acceptsTaps) {
    CardViewRenderer::UpdateEventTriggerState(acceptsTaps);
    canvasGroup->blocksTouches = acceptsTaps;
    canvasGroup->interactable = acceptsTaps;
}

void TwoSidedCardViewRenderer::DoAlphaAnimation(float endValue, float duration, float, float delay) {
    TweenExtensions::DoGroupFade(canvasGroup, endValue, duration).Delay(delay);
}
