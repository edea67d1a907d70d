#include "View/Level/Mechanics/Generator/JellyMakerCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "Utility/Log.h"

COMPONENT(JellyMakerCardEffectView, GeneratorCardEffectView, counterImage, redLandingVfx, blackLandingVfx)

// Returns the colour of the jelly. Only cards of this colour remove the jelly later. The names of sprites contain it.
std::string_view JellyMakerCardEffectView::ColorName() const {
    auto& filters = Generator().FactorySettings.CardFiltersList.CardFilters;
    if (filters.empty())
        return "black";

    switch (filters.front().TargetColor) {
    case CardColor::Red: return "red";
    case CardColor::Mixed: return "mixed";
    default: return "black";
    }
}

void JellyMakerCardEffectView::OnAttached() {
    auto color = ColorName();
    frameImage->SetSprite(Compose("jelly_frame_", color));
    counterImage->SetSprite(Compose("jelly_maker_counter_", color));
    landingVfx = color == "red" ? redLandingVfx : blackLandingVfx;
}

void JellyMakerCardEffectView::SetThrownSprite(AtlasImage& target) { target.SetSprite(Compose("jelly_maker_item_", ColorName())); }
