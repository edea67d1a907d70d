/*
 * Keeps one seal in step with the IsActive flag of its condition. InitializeView() stores a
 * pointer to the condition, which UpdateView() reads later, so the condition must stay alive as
 * long as the seal is updated. UpdateView() compares the flag with _isHidden and acts only on a
 * change: Hide() animates the break, while the way back is instant.
 */
#include "View/Level/Mechanics/Tied/TiedEffectConditionRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Tied/TiedCardEffect.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Log.h"

COMPONENT(TiedEffectConditionRenderer, Component, conditionImage)

void TiedEffectConditionRenderer::InitializeView(const TiedCondition* condition) {
    _tiedCondition = condition;
    _isHidden = !condition || !condition->IsActive;
    Tween::KillAll(Object());
    Object().SetActive(!_isHidden);
    if (condition)
        SetImage(condition->CardFilter);
}

// There is no sprite for a rank.
void TiedEffectConditionRenderer::SetImage(const CardFilter& filter) {
    if (filter.IsColorFilter())
        conditionImage->SetSprite(filter.TargetColor == CardColor::Black ? "SealBlack" : "SealRed");
    else if (filter.IsSuitFilter())
        conditionImage->SetSprite(Compose("Seal", NameOf(filter.TargetSuit)));
}

// Breaks the seal when a card has met its condition. For an undo, shows the seal again at once.
void TiedEffectConditionRenderer::UpdateView() {
    if (!_tiedCondition)
        return;
    bool isHidden = !_tiedCondition->IsActive;
    if (isHidden == _isHidden)
        return;
    _isHidden = isHidden;

    // Stops a break that is still running. Otherwise its OnComplete would deactivate a seal that
    // an undo has just shown again.
    Tween::KillAll(Object());
    if (isHidden) {
        Hide();
        return;
    }
    Object().SetActive(true);
    // A stopped break can leave the seal distorted and half transparent.
    Object().SetLocalScale(1);
    conditionImage->SetAlpha(1);
}

void TiedEffectConditionRenderer::Hide() {
    AudioManager::Instance().PlaySfx("Level/tied_card_effect");
    auto breaking = Tween::Sequence().On(Object());
    breaking.Append(TweenExtensions::DOSafeFade(conditionImage, 0, 0.4f));
    breaking.Join(Tween::ShakeScale(Object(), {1.1f, 0, 0}, 0.4f, {.swings = 2, .randomness = 0}));
    breaking.OnComplete({*this, [this] { Object().SetActive(false); }});
}
