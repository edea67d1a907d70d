#include "View/Level/Mechanics/ExtraCards/ExtraCardsViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

COMPONENT(ExtraCardsViewRenderer, CardViewRenderer, extraCardsLabel, background)

void ExtraCardsViewRenderer::Initialize() {
    extraCardsLabel->SetText(Data ? Compose(Data->SettingsInfo.Parameter) : "");
    PopulateEffects();
    UpdateView();
}

// A bundle opens by itself. It only takes taps for something on it that the player must remove first, such as ice.
void ExtraCardsViewRenderer::UpdateView() {
    CardViewRenderer::UpdateView();
    background->takesTouches = Data && Data->HasOverridenEffects();
}

// A bundle has no back. It spins to show that nothing covers it any more.
void ExtraCardsViewRenderer::TurnFaceUp(float, float) {
    if (!Tween::ExistsFor(background->Object()))
        Tween::LocalRotate(background->Object(), {0, 0, 720}, 1, RotateMode::AddLocal);
    ShowEffectsOnFaceUp(/*shouldIgnore=*/false);
}

void ExtraCardsViewRenderer::StopMoving() {
    CardViewRenderer::StopMoving();
    Tween::KillAll(background->Object());
    background->Object().SetLocalRotation({});
}
