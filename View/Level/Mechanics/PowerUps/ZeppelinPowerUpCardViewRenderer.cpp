#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

// A power-up with clouds that move past without end, and a zeppelin that moves up and down.
class ZeppelinPowerUpCardViewRenderer final : public PowerUpCardViewRenderer {
private:
    void ShowWaiting(float seconds) override {
        constexpr float PatternWidth = 0.3922f;  // the clouds repeat after this part of the picture's width
        constexpr float SecondsPerPattern = 2.4f;
        auto& clouds = whirlImage->Object();
        float movedPart = std::fmod(seconds / SecondsPerPattern, 1.0f);
        clouds.SetLocalPosition({-clouds.Size().x * PatternWidth * movedPart, clouds.LocalPosition().y});

        constexpr float RiseSeconds = 1.6f;
        float height = 1 - std::abs(std::fmod(seconds / RiseSeconds, 2.0f) - 1);  // from 0 to 1 and back again
        powerUpIcon->Object().SetLocalPosition({0, 15 * height});
    }
};
COMPONENT(ZeppelinPowerUpCardViewRenderer, PowerUpCardViewRenderer)
