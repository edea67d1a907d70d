#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/LevelViewController.h"

COMPONENT(PowerUpCardViewRenderer, CardViewRenderer, powerUpIcon, whirlImage)

void PowerUpCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    Object().SetParent(target);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), /*isReverse=*/false);
}

void PowerUpCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, position, /*isReverse=*/true);
}

void PowerUpCardViewRenderer::ShowPowerUpIcon() { powerUpIcon->Object().SetActive(true); }

// Returns whether the power-up lies on top of the waste, where it waits until the player has chosen a card for it.
bool PowerUpCardViewRenderer::IsWaiting() const {
    if (!Data || !ViewController)
        return false;
    bool isTopOfWaste = ViewController->SolitaireEngine().WastePileController.GetTopItem() == Data;
    return isTopOfWaste && Object().Parent() == ViewController->stockViewController->wasteCardHolder && !Tween::ExistsFor(Object());
}

// Moves the picture of the power-up while it waits, and resets the picture once afterwards.
void PowerUpCardViewRenderer::OnUpdate() {
    bool isWaiting = IsWaiting();
    if (!isWaiting && _secondsWaited == 0)
        return;
    _secondsWaited = isWaiting ? _secondsWaited + Time::Delta() : 0;
    ShowWaiting(_secondsWaited);
}

// The clouds turn around the balloon, which slowly grows and shrinks.
void PowerUpCardViewRenderer::ShowWaiting(float seconds) {
    whirlImage->Object().SetLocalDegrees({0, 0, seconds * 30});

    constexpr float GrowSeconds = 1.6f;
    float growth = 1 - std::abs(std::fmod(seconds / GrowSeconds, 2.0f) - 1);  // from 0 to 1 and back again
    powerUpIcon->Object().SetLocalScale(1 + 0.08f * growth);
}
