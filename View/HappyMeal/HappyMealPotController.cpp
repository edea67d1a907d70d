#include "View/HappyMeal/HappyMealPotController.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

#include <algorithm>

COMPONENT(HappyMealPotController, Component, imgLid, imgPotSkin, potHolder, potInput, vfxSteam)

void HappyMealPotController::OnCreated() { _lidStart = imgLid->Object().LocalPosition(); }

// Each page of the recipe book has its own pot. From the seventh page on, the pot stays the same.
void HappyMealPotController::SetSkin(int stageIndex) {
    constexpr int Skins = 7;
    int skin = std::clamp(stageIndex, 0, Skins - 1) + 1;
    imgPotSkin->SetSprite("happy_meal_pot_" + std::to_string(skin));
}

void HappyMealPotController::OpenLid() {
    Tween::LocalMove(imgLid->Object(), _lidStart + Vector3{0, 5, 0}, 0.5f);
    Tween::LocalRotate(imgLid->Object(), {0, 0, 90}, 0.4f);
}

void HappyMealPotController::CloseLid() {
    Tween::LocalMove(imgLid->Object(), _lidStart, 0.5f);
    Tween::LocalRotate(imgLid->Object(), {}, 0.4f);
}

void HappyMealPotController::StartSmoke() {
    vfxSteam->Object().SetActive(true);
    vfxSteam->Play();
}

Routine HappyMealPotController::StartChangeAnimation(int newStageIndex) {
    float width = World::Get().ScreenSize().x;
    co_await Tween::LocalMoveX(potHolder, width, 0.5f);
    SetSkin(newStageIndex);
    potHolder->SetLocalPosition({-width, potHolder->LocalPosition().y, 0});
    co_await Tween::LocalMoveX(potHolder, 0, 0.4f).Delay(0.1f);
}
