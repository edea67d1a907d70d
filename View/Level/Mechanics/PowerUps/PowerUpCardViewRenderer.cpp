#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/LevelViewController.h"

COMPONENT(PowerUpCardViewRenderer, CardViewRenderer, powerUpIcon, whirlImage)

void PowerUpCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    Object().SetParent(target);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), false);
}

void PowerUpCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, position, true);
}

void PowerUpCardViewRenderer::ShowPowerUpIcon() { powerUpIcon->Object().SetActive(true); }

bool PowerUpCardViewRenderer::IsWaiting() const {
    return Data && ViewController && ViewController->SolitaireEngine().WastePileController.GetTopItem() == Data &&
           Object().Parent() == ViewController->stockViewController->wasteCardHolder && !Tween::IsAnyOn(Object());
}

void PowerUpCardViewRenderer::OnUpdate() {
    bool isWaiting = IsWaiting();
    if (!isWaiting && _waited == 0)
        return;
    _waited = isWaiting ? _waited + Time::Delta() : 0;
    ShowWaiting(_waited);
}

// The clouds turn around the balloon, which slowly grows and shrinks.
void PowerUpCardViewRenderer::ShowWaiting(float seconds) {
    whirlImage->Object().SetLocalDegrees({0, 0, seconds * 30});
    constexpr float Breath = 1.6f;
    powerUpIcon->Object().SetLocalScale(1 + 0.08f * (1 - std::abs(std::fmod(seconds / Breath, 2.0f) - 1)));
}
