#include "View/Level/Mechanics/ExtraCards/ExtraCardsViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

COMPONENT(ExtraCardsViewRenderer, CardViewRenderer, extraCardsLabel, background)

// It opens by itself, so only what lies on it can be tapped.
void ExtraCardsViewRenderer::Initialize() {
    extraCardsLabel->SetText(Data ? Compose(Data->SettingsInfo.Parameter) : "");
    PopulateEffects();
    background->takesTouches = Data && Data->HasOverridenEffects();
}

void ExtraCardsViewRenderer::TurnFaceUp(float, float) { ShowEffectsOnFaceUp(false); }
