#include "View/Level/Mechanics/Factory/FactoryViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(FactoryViewRenderer, DirectionalScrollViewRenderer, module)

std::string FactoryViewRenderer::SpriteOf(std::string_view part) const {
    auto type = Settings().ProductSettings.EffectType;
    auto product = type == CardEffectType::Freeze  ? "ice"
                   : type == CardEffectType::Box   ? "box"
                   : type == CardEffectType::Jelly ? "jelly"
                                                   : "magic";
    return Compose(product, "_factory_", part);
}

void FactoryViewRenderer::Initialize() {
    DirectionalScrollViewRenderer::Initialize();
    raycastImage->SetSprite(SpriteOf("track"));
}

void FactoryViewRenderer::FlyIn(float delay) {
    DirectionalScrollViewRenderer::FlyIn(delay);
    _module = SceneObject::FromTemplate(module, ViewController->levelTableViewController->AddLayer("Machine"));
    _module->SetLocalPosition(Settings().ModulePosition);
    _module->SetLocalRotation(Quaternion::Of(Settings().ModuleRotation));
    _module->Get<AtlasImage>()->SetSprite(SpriteOf("module"));
    _module->SetLocalScale(0);
    Tween::Scale(_module, 1, 0.4f).Delay(0.6f);
    _isModuleShown = true;
}

void FactoryViewRenderer::UpdateView() {
    DirectionalScrollViewRenderer::UpdateView();
    if (!_module || _isModuleShown == Data->InTable())
        return;
    _isModuleShown = Data->InTable();
    Tween::KillAll(*_module);
    Tween::Scale(_module, _isModuleShown, 0.4f);
}

float FactoryViewRenderer::LongestRun() const { return AnimationSettings::Instance().maxFactoryScrollDuration; }

bool FactoryViewRenderer::HasPassed(const CardViewRenderer& card) const {
    auto place = _module->Parent()->ToLocal(card.Object().Position());
    return Data->GetNormalDistance(place) < Data->GetNormalDistance(Settings().ModulePosition);
}
