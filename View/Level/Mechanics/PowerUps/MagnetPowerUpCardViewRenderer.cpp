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
    float grown = std::fmod(seconds / 0.8f, 1.0f);
    for (size_t i = 0; i < circleImages.size(); ++i) {
        float scale = 1.1f - 0.1f * (static_cast<float>(i) - grown);
        circleImages[i]->Object().SetLocalScale({scale, scale, 1});
    }
    circleImages.back()->SetAlpha(seconds == 0 ? 1 : grown);
    circleImages.front()->SetAlpha(1 - grown);
    for (auto& ball : magnetBalls)
        ball->SetActive(seconds > 0);
}

Routine MagnetPowerUpCardViewRenderer::Pull(Ref<CardViewRenderer> card, Ref<SceneObject> holder) {
    auto icon = Ref<SceneObject>(powerUpIcon->Object());
    icon->SetParent(holder);
    Tween::Scale(icon, 2.5f * icon->LocalScale().x, 0.4f);
    Tween::LocalMoveY(icon, 50, 0.3f).Relative();
    float angle = Vector3Extensions::AngleBetweenVector2(icon->Position(), card->Object().Position());
    Tween::LocalRotate(icon, {0, 0, angle - 90}, 0.4f);
    TweenExtensions::DoGroupFade(imgCardFront, 0, 0.4f);

    std::vector<Ref<SceneObject>> lines;
    Finally breakOff([&lines] {
        for (auto& line : lines)
            if (line)
                line->Destroy();
    });
    for (bool isLeft : {true, false}) {
        lines.push_back(SceneObject::FromTemplate(lineTemplate, holder));
        lines.back()->Get<MagnetPowerUpElectricityLine>()->Connect(isLeft ? firstArm : secondArm, card, isLeft);
    }
    AudioManager::Instance().PlaySfx("Level/magnet_power_up");

    // The rest takes one second. If the card is far away, the pull gets a larger part of that second.
    float pull = (card->Object().Position() - icon->Position()).Length() < 600 ? 0.4f : 0.6f, rest = 1 - pull;
    co_await Seconds(pull);
    Tween::LocalRotate(icon, {}, 2 * rest);
    Tween::LocalMoveY(icon, -350, rest + 0.5f).Relative().OnComplete({*this, [this] { HidePowerUpIcon(); }});
    co_await Seconds(rest);
}

void MagnetPowerUpCardViewRenderer::ShowPowerUpIcon() {
    auto& icon = powerUpIcon->Object();
    Tween::KillAll(icon);
    icon.SetParent(iconHolder);
    icon.SetLocalPosition({});
    icon.SetLocalRotation({});
    icon.SetLocalScale(1);
    Tween::KillAll(*imgCardFront);
    imgCardFront->alpha = 1;
    PowerUpCardViewRenderer::ShowPowerUpIcon();
}
