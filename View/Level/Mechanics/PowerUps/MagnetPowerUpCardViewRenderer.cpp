#include "View/Level/Mechanics/PowerUps/MagnetPowerUpCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/VectorExtensions.h"
#include "View/Level/Mechanics/PowerUps/MagnetPowerUpElectricityLine.h"

COMPONENT(MagnetPowerUpCardViewRenderer, PowerUpCardViewRenderer, iconHolder, firstArm, secondArm, imgCardFront, lineTemplate, magnetBalls,
          circleImages)

// Rings spread from the magnet while it waits until the player has chosen a card for it. Each ring grows to the size of the next one; the
// outermost fades out while a new one appears in the middle. Afterwards (seconds is 0), the rings are at rest, and all are visible.
void MagnetPowerUpCardViewRenderer::ShowWaiting(float seconds) {
    float growth = std::fmod(seconds / 0.8f, 1.0f);  // from 0 to 1
    for (size_t i = 0; i < circleImages.size(); ++i) {
        float scale = 1.1f - 0.1f * (static_cast<float>(i) - growth);
        circleImages[i]->Object().SetLocalScale({scale, scale, 1});
    }
    bool isAtRest = seconds == 0;
    circleImages.back()->SetAlpha(isAtRest ? 1 : growth);
    circleImages.front()->SetAlpha(1 - growth);

    for (auto& ball : magnetBalls)  // at the ends of the magnet's two arms
        ball->SetActive(seconds > 0);
}

// The magnet leaves its own card, turns towards the target card and connects to it by lightning. Then it drops off the screen. Another
// animation lets the target card fly away.
Routine MagnetPowerUpCardViewRenderer::AnimateMagnet(Ref<CardViewRenderer> target, Ref<SceneObject> holder) {
    auto magnet = Ref<SceneObject>(powerUpIcon->Object());
    magnet->SetParent(holder);
    Tween::Scale(magnet, 2.5f * magnet->LocalScale().x, 0.4f);
    Tween::LocalMoveY(magnet, 50, 0.3f).Relative();
    float angle = Vector3Extensions::AngleBetweenVector2(magnet->Position(), target->Object().Position());
    Tween::LocalRotate(magnet, {0, 0, angle - 90}, 0.4f);
    TweenExtensions::DoGroupFade(imgCardFront, 0, 0.4f);

    std::vector<Ref<SceneObject>> lightning;
    Finally removeLightning([&lightning] {
        for (auto& line : lightning)
            if (line)
                line->Destroy();
    });
    for (bool isLeft : {true, false}) {
        auto line = SceneObject::FromTemplate(lineTemplate, holder);
        lightning.push_back(line);
        line->Get<MagnetPowerUpElectricityLine>()->Connect(isLeft ? firstArm : secondArm, target, isLeft);
    }
    AudioManager::Instance().PlaySfx("Level/magnet_power_up");

    // The lightning lasts one second. The magnet begins to drop before that, a little later if the target is far away, and is still
    // dropping when this routine ends.
    bool isNear = (target->Object().Position() - magnet->Position()).Length() < 600;
    float secondsUntilDrop = isNear ? 0.4f : 0.6f;
    float secondsLeft = 1 - secondsUntilDrop;
    co_await Seconds(secondsUntilDrop);
    Tween::LocalRotate(magnet, {}, 2 * secondsLeft);
    Tween::LocalMoveY(magnet, -350, secondsLeft + 0.5f).Relative().OnComplete({*this, [this] { HidePowerUpIcon(); }});
    co_await Seconds(secondsLeft);
}

// For an undo: puts the magnet back onto its card.
void MagnetPowerUpCardViewRenderer::ShowPowerUpIcon() {
    auto& magnet = powerUpIcon->Object();
    Tween::KillAll(magnet);
    magnet.SetParent(iconHolder);
    magnet.SetLocalPosition({});
    magnet.SetLocalRotation({});
    magnet.SetLocalScale(1);

    Tween::KillAll(*imgCardFront);
    imgCardFront->alpha = 1;
    PowerUpCardViewRenderer::ShowPowerUpIcon();
}
