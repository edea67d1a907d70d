#include "View/Level/Mechanics/ExtraCards/ExtraCardsViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

COMPONENT(ExtraCardsViewRenderer, CardViewRenderer, extraCardsLabel, background)

void ExtraCardsViewRenderer::Initialize() {
    extraCardsLabel->SetText(Data ? Compose(Data->SettingsInfo.Parameter) : "");
    PopulateEffects();
    UpdateView();
}

// It opens by itself, so only what lies on it can be tapped.
void ExtraCardsViewRenderer::UpdateView() {
    CardViewRenderer::UpdateView();
    background->takesTouches = Data && Data->HasOverridenEffects();
}

// It has no back: it whirls to show that it lies free.
void ExtraCardsViewRenderer::TurnFaceUp(float, float) {
    if (!Tween::IsAnyOn(background->Object()))
        Tween::LocalRotate(background->Object(), {0, 0, 720}, 1, RotateMode::AddLocal);
    ShowEffectsOnFaceUp(false);
}

void ExtraCardsViewRenderer::StopMoving() {
    CardViewRenderer::StopMoving();
    Tween::KillAll(background->Object());
    background->Object().SetLocalRotation({});
}
