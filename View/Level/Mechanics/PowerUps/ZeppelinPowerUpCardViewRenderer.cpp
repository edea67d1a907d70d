#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

// A power-up with clouds that move past without end, and a zeppelin that moves up and down.
class ZeppelinPowerUpCardViewRenderer final : public PowerUpCardViewRenderer {
private:
    void ShowWaiting(float seconds) override {
        auto& clouds = whirlImage->Object();
        // Repeat: the share of the picture's width after which the clouds repeat. Pass and Rise are in seconds.
        constexpr float Repeat = 0.3922f, Pass = 2.4f, Rise = 1.6f;
        clouds.SetLocalPosition({-clouds.Size().x * Repeat * std::fmod(seconds / Pass, 1.0f), clouds.LocalPosition().y});
        powerUpIcon->Object().SetLocalPosition({0, 15 * (1 - std::abs(std::fmod(seconds / Rise, 2.0f) - 1))});
    }
};
COMPONENT(ZeppelinPowerUpCardViewRenderer, PowerUpCardViewRenderer)
