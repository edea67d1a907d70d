#pragma once

#include "View/Level/Mechanics/Generator/GeneratorCardEffectView.h"

enum class CardColor : int32_t;

// View of a generator that throws jelly when its card is played. Drawn as a pan in the colour of the jelly.
class JellyMakerCardEffectView final : public GeneratorCardEffectView {
public:
    Ref<AtlasImage> counterImage;
    TemplateRef redLandingVfx, blackLandingVfx;

private:
    void OnAttached() override;
    void SetThrownSprite(AtlasImage& target) override;
    std::string_view ColorName() const;
};
