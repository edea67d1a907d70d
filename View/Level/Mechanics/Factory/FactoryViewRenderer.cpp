#include "View/Level/Mechanics/Factory/FactoryViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelViewController.h"

COMPONENT(FactoryViewRenderer, DirectionalScrollViewRenderer, module)

// A factory is a belt with a machine that puts an effect on each card that passes it. Returns how the sprites of the factory begin, such as
// "ice" in "ice_factory_track".
static const char* GetSpritePrefix(CardEffectType effectOnCards) {
    switch (effectOnCards) {
    case CardEffectType::Freeze: return "ice";
    case CardEffectType::Box: return "box";
    case CardEffectType::Jelly: return "jelly";
    default: return "magic";  // all other effects share these sprites
    }
}

std::string FactoryViewRenderer::SpriteOf(std::string_view part) const {
    return Compose(GetSpritePrefix(Settings().ProductSettings.EffectType), "_factory_", part);
}

void FactoryViewRenderer::Initialize() {
    DirectionalScrollViewRenderer::Initialize();
    raycastImage->SetSprite(SpriteOf("track"));
}

// Shows the belt, and adds the machine above the cards, which appears a little later.
void FactoryViewRenderer::FlyIn(float delay) {
    DirectionalScrollViewRenderer::FlyIn(delay);  // shows the belt at once, without the delay

    auto layer = ViewController->levelTableViewController->AddLayer("Machine");
    _module = SceneObject::FromTemplate(module, layer);
    _module->SetLocalPosition(Settings().ModulePosition);
    _module->SetLocalRotation(Quaternion::Of(Settings().ModuleRotation));
    _module->Get<AtlasImage>()->SetSprite(SpriteOf("module"));
    _module->SetLocalScale(0);
    Tween::Scale(_module, 1, 0.4f).Delay(0.6f);
    _isModuleShown = true;
}

// The machine appears and disappears together with the belt.
void FactoryViewRenderer::UpdateView() {
    DirectionalScrollViewRenderer::UpdateView();
    if (!_module || _isModuleShown == Data->InTable())
        return;
    _isModuleShown = Data->InTable();
    Tween::KillAll(*_module);
    Tween::Scale(_module, _isModuleShown ? 1 : 0, 0.4f);
}

float FactoryViewRenderer::MaxRunDuration() const { return AnimationSettings::Instance().maxFactoryScrollDuration; }

// The distances are measured from the end of the belt, to which the cards move.
bool FactoryViewRenderer::HasPassed(const CardViewRenderer& card) const {
    auto cardPosition = _module->Parent()->ToLocal(card.Object().Position());
    return Data->GetNormalDistance(cardPosition) < Data->GetNormalDistance(Settings().ModulePosition);
}
