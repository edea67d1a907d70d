#include "View/HappyMeal/HappyMealDeck.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "View/HappyMeal/HappyMealShelf.h"

COMPONENT(HappyMealDeckJarRenderer, Component, imgJar, OnClick)
COMPONENT(HappyMealDeckContainer, Component, jarHolder, jarRenderer)

// ---- A jar

void HappyMealDeckJarRenderer::Init(const HappyMealDeckJar& deckJar) {
    Jar = deckJar;
    imgJar->SetSprite(HappyMealCellRenderer::GetJarSprite(Jar.Jar));
    Tween::KillAll(imgJar->Object());  // the player may have taken the jar while it was still sliding in
    imgJar->Object().SetLocalPosition({});
    imgJar->Object().SetActive(!Jar.Used);
}

void HappyMealDeckJarRenderer::SlideIn(float delay) {
    auto& jar = imgJar->Object();
    jar.SetLocalPosition({World::Get().ScreenSize().x, 0, 0});
    Tween::LocalMove(jar, {}, 0.6f).Delay(delay);
}

Ref<SceneObject> HappyMealDeckJarRenderer::MakeCopy(Ref<SceneObject> holder) const {
    auto copy = SceneObject::FromTemplate("UI/Reward/FlyingPoint", holder);
    copy->Get<AtlasImage>()->SetSprite(imgJar->spriteName);
    copy->SetSize(imgJar->Object().Size());
    copy->SetPosition(imgJar->Object().Position());
    return copy;
}

// Lets the jar fly from its slot on the shelf back to this gap on the tray.
Routine HappyMealDeckJarRenderer::ReturnFrom(Ref<HappyMealCellRenderer> cell, float delay) {
    auto copy = MakeCopy(Object());
    copy->SetPosition(cell->imgJar->Object().Position());
    cell->Init({});  // empties the slot
    co_await Tween::Move(copy, imgJar->Object().Position(), 0.6f).Delay(delay);
    copy->Destroy();
    imgJar->Object().SetActive(true);
}

void HappyMealDeckJarRenderer::OnClick() { Object().FindInAncestors<HappyMealDeckContainer>()->OnClickEvent.Raise(*this); }

// ---- The deck

// Shows the jars that the player can put on the shelf. If `animate`, they slide in one after the other.
void HappyMealDeckContainer::Init(const std::vector<HappyMealDeckJar>& deck, bool animate) {
    jarHolder->DestroyChildren();
    _jarRenderers.clear();
    for (auto& jar : deck) {
        auto renderer = SceneObject::FromTemplate(jarRenderer, jarHolder)->Get<HappyMealDeckJarRenderer>();
        renderer->Init(jar);
        if (animate)
            renderer->SlideIn(0.1f * static_cast<float>(_jarRenderers.size()));
        _jarRenderers.push_back(renderer);
    }
    if (animate && !deck.empty())
        AudioManager::Instance().PlaySfx("happy_meal_deck_appear");
}

Ref<HappyMealDeckJarRenderer> HappyMealDeckContainer::FindJar(HappyMealJar jar) const {
    for (auto& renderer : _jarRenderers)
        if (renderer->Jar.Jar == jar)
            return renderer;
    return {};
}
