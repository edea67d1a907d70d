#pragma once

#include "View/Level/Mechanics/Generator/GeneratorCardEffectView.h"

enum class CardColor : int32_t;

// A pan on a card, in the colour of its jelly.
class JellyMakerCardEffectView final : public GeneratorCardEffectView {
public:
    Ref<AtlasImage> counterImage;
    TemplateRef redLandingVfx, blackLandingVfx;

private:
    void OnAttached() override;
    void Dress(AtlasImage& target) override;
    std::string_view ColorName() const;
};
