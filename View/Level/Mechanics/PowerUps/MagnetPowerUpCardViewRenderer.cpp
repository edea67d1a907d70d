#include "View/Level/Mechanics/PowerUps/MagnetPowerUpCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/VectorExtensions.h"
#include "View/Level/Mechanics/PowerUps/MagnetPowerUpElectricityLine.h"

COMPONENT(MagnetPowerUpCardViewRenderer, PowerUpCardViewRenderer, iconHolder, firstArm, secondArm, imgCardFront, lineTemplate, magnetBalls,
          circleImages)

// Animates the rings. Each ring grows to the size of the next one; the outermost fades out while a new one appears in the middle.
void MagnetPowerUpCardViewRenderer::ShowWaiting(float seconds) {
    float growth = std::fmod(seconds / 0.8f, 1.0f);  // from 0 to 1
    for (size_t i = 0; i < circleImages.size(); ++i) {
        float scale = 1.1f - 0.1f * (static_cast<float>(i) - growth);
        circleImages[i]->Object().SetLocalScale({scale, scale, 1});
    }
    circleImages.back()->SetAlpha(seconds == 0 ? 1 : growth);
    circleImages.front()->SetAlpha(1 - growth);

    for (auto& ball : magnetBalls)
        ball->SetActive(seconds > 0);
}

Routine MagnetPowerUpCardViewRenderer::Pull(Ref<CardViewRenderer> card, Ref<SceneObject> holder) {
    auto magnet = Ref<SceneObject>(powerUpIcon->Object());
    magnet->SetParent(holder);
    Tween::Scale(magnet, 2.5f * magnet->LocalScale().x, 0.4f);
    Tween::LocalMoveY(magnet, 50, 0.3f).Relative();
    float angle = Vector3Extensions::AngleBetweenVector2(magnet->Position(), card->Object().Position());
    Tween::LocalRotate(magnet, {0, 0, angle - 90}, 0.4f);
    TweenExtensions::DoGroupFade(imgCardFront, 0, 0.4f);

    std::vector<Ref<SceneObject>> lines;
    Finally destroyLines([&lines] {
        for (auto& line : lines)
            if (line)
                line->Destroy();
    });
    for (bool isLeft : {true, false}) {
        auto line = SceneObject::FromTemplate(lineTemplate, holder);
        lines.push_back(line);
        line->Get<MagnetPowerUpElectricityLine>()->Connect(isLeft ? firstArm : secondArm, card, isLeft);
    }
    AudioManager::Instance().PlaySfx("Level/magnet_power_up");

    // Pulling the card and leaving take one second together. If the card is far away, pulling gets a larger part of that second.
    bool isNear = (card->Object().Position() - magnet->Position()).Length() < 600;
    float pullDuration = isNear ? 0.4f : 0.6f;
    float leaveDuration = 1 - pullDuration;
    co_await Seconds(pullDuration);
    Tween::LocalRotate(magnet, {}, 2 * leaveDuration);
    Tween::LocalMoveY(magnet, -350, leaveDuration + 0.5f).Relative().OnComplete({*this, [this] { HidePowerUpIcon(); }});
    co_await Seconds(leaveDuration);
}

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
