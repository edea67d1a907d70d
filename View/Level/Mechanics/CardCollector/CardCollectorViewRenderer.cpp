#include "View/Level/Mechanics/CardCollector/CardCollectorViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CardCollector/CardCollector.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Log.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/TableViewFactory.h"

#include <algorithm>
#include <array>

COMPONENT(CardCollectorViewRenderer, CardViewRenderer, counterHolder, spawnCountLabel, hitCountLabel, hitConditionImage, flyoutLabel,
          cardGroupHolder, hitHolder)

const CardCollector& CardCollectorViewRenderer::Collector() const { return static_cast<const CardCollector&>(*Data); }

void CardCollectorViewRenderer::Initialize() {
    _flyoutLabelLocalPosition = flyoutLabel->Object().LocalPosition();
    flyoutLabel->Object().SetActive(false);
    PopulateEffects();
    if (!Data)
        return;
    UpdateCardsHolders();
    UpdateConditionImage();
    UpdateLabels();
}

void CardCollectorViewRenderer::UpdateView() {
    CardViewRenderer::UpdateView();
    UpdateLabels();
}

// Lets a card look out of the pocket, of the kind that the collector will release, or two if there will be several. The second one is drawn
// in front.
void CardCollectorViewRenderer::UpdateCardsHolders() {
    int cardCount = std::min(Collector().Settings().spawnAmount, 2);
    for (int i = 0; i < cardCount; ++i) {
        float side = i == 0 ? 1 : -1;
        if (cardCount == 1)
            side = 0;

        auto preview = TableViewFactory::CreatePreview(ViewController, Collector().ToCardSettingsInfo(), cardGroupHolder);
        preview->Object().SetLocalPosition({8 * side, 0, 0});
        preview->Object().SetLocalScale(0.55f);
        preview->Object().SetLocalDegrees({0, 0, -7 * side});
        bool hasRank = preview->Data->AsRanked();
        if (!hasRank)  // only ranks are a surprise; the player can see that it is a joker, for example
            preview->TurnFaceUpInstant();
    }
}

// Shows on the pocket which colour or suit the collector takes. There is no sprite for a rank.
void CardCollectorViewRenderer::UpdateConditionImage() {
    auto condition = Collector().HitCondition();
    if (condition.IsRankFilter())
        return;

    bool isSuit = condition.IsSuitFilter();
    std::string name(isSuit ? NameOf(condition.TargetSuit) : NameOf(condition.TargetColor));
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    hitConditionImage->SetSprite(Compose(isSuit ? "wrap_" : "wrap_condition_", name));
}

void CardCollectorViewRenderer::UpdateLabels() {
    UpdateSpawnLabel(Collector().Settings().spawnAmount);
    hitCountLabel->SetText(Compose(Collector().HitCount, "/", Collector().Settings().hitCount));
}

void CardCollectorViewRenderer::UpdateSpawnLabel(int spawnAmount) {
    spawnCountLabel->SetText(Compose("x", spawnAmount));
    spawnCountLabel->Object().Parent()->SetActive(spawnAmount > 0);
}

// ---- Opening

void CardCollectorViewRenderer::PrepareForOpening() {
    CardViewRenderer::PrepareForOpening();
    cardGroupHolder->SetLocalScale(0);
    counterHolder->SetLocalScale(0);
}

void CardCollectorViewRenderer::OnFinishedOpening() {
    CardViewRenderer::OnFinishedOpening();
    for (auto& holder : {cardGroupHolder, counterHolder})
        TweenExtensions::DOFullScale(holder, {1.05f, 1.05f, 1.05f}, 0.2f, 0.1f);
}

// ---- Collecting and releasing

void CardCollectorViewRenderer::OnHit() {
    _hitAnimation.Stop();
    _hitAnimation = StartRoutine(HitAnimationFlow());
    AudioManager::Instance().PlaySfx("Level/card_collector_hit");
}

// The collector has taken a card: its counter pulses, and a "+1" rises from the pocket and fades out.
Routine CardCollectorViewRenderer::HitAnimationFlow() {
    auto flyout = Ref<SceneObject>(flyoutLabel->Object());
    auto hitCount = Ref<SceneObject>(hitCountLabel->Object());
    Tween::KillAll(*flyout);
    Tween::KillAll(*hitCount);
    Tween::KillAll(*flyoutLabel);
    flyout->SetLocalPosition(_flyoutLabelLocalPosition);
    flyout->SetLocalScale(0);
    flyout->SetActive(true);
    flyoutLabel->SetAlpha(0);

    TweenExtensions::DOFullScale(hitCount, {1.05f, 1.05f, 1.05f}, 0.2f, 0.1f);
    TweenExtensions::DOSafeFade(flyoutLabel, 1, 0.4f).Ease(Ease::Linear);
    Tween::Scale(flyout, 1, 0.4f);
    Tween::LocalMoveY(flyout, _flyoutLabelLocalPosition.y + 50, 1).Ease(Ease::Linear);
    TweenExtensions::DOFullScale(SquashTarget(), {1.02f, 1.02f, 1.02f}, 0.1f, 0.1f);
    co_await Seconds(1);

    co_await TweenExtensions::DOSafeFade(flyoutLabel, 0, 0.5f);
    flyout->SetActive(false);
}

// The collector is about to release its cards. Its pocket fades out when the last card has left.
void CardCollectorViewRenderer::OnHide() {
    DisableEventTrigger();
    cardGroupHolder->SetActive(false);
    Tween::KillAll(*hitHolder);
    TweenExtensions::DoGroupFade(hitHolder, 0, 0.25f).Delay(0.1f + 0.2f * static_cast<float>(Collector().Settings().spawnAmount));
}

// An undo has returned the released cards. Shows the collector as it was before, and stops all animations that are still running.
void CardCollectorViewRenderer::OnShow() {
    StopMoving();
    ResetToOriginalTransform();

    _hitAnimation.Stop();
    flyoutLabel->Object().SetActive(false);
    Tween::KillAll(hitCountLabel->Object());
    hitCountLabel->Object().SetLocalScale(1);

    Object().SetActive(true);
    Object().SetLocalScale(1);
    cardGroupHolder->SetActive(true);
    Tween::KillAll(*hitHolder);
    TweenExtensions::DoGroupFade(hitHolder, 1, 0.25f);
    EnableEventTrigger();
}
