#pragma once

#include "Engine/Templates/Template.h"
#include "GameMechanics/Mechanics/Factory/FactoryElement.h"
#include "View/Level/Mechanics/DirectionalScroll/DirectionalScrollViewRenderer.h"

class CardViewRenderer;

// View of a factory: a belt with a machine, which is drawn above the cards.
class FactoryViewRenderer final : public DirectionalScrollViewRenderer {
public:
    TemplateRef module;

    void Initialize() override;
    void UpdateView() override;
    void FlyIn(float delay) override;
    Ref<SceneObject> HintTarget() const override { return _module; }

    bool HasPassed(const CardViewRenderer& card) const;  // whether the card has passed the middle of the machine

protected:
    float MaxRunDuration() const override;

private:
    const FactoryElementSettings& Settings() const { return static_cast<FactoryElement&>(*Data).FactorySettings; }
    std::string SpriteOf(std::string_view part) const;

    Ref<SceneObject> _module;
    bool _isModuleShown = false;
};
