/*
 * Draws a juicer in the look of its fruit and sets the level of the juice from the number of
 * fruits, with a shake of the cap and a sound on filling.
 */
#include "View/Level/Mechanics/Juicer/JuicerViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Juicer/Juicer.h"
#include "Services/Audio/AudioManager.h"

#include <algorithm>

COMPONENT(JuicerViewRenderer, CollectingViewRenderer, glassImage, capImage)

void JuicerViewRenderer::Initialize() {
    bool isBanana = static_cast<Juicer&>(*Data).SettingsInfo.IngredientType == JuiceIngredientType::Banana;
    glassImage->SetSprite(isBanana ? "juicer_glass_banana" : "juicer_glass_strawberry");
    capImage->SetSprite(isBanana ? "juicer_cap_banana" : "juicer_cap_strawberry");
}

// Fills the glass: it is full when all fruits have arrived. Takes the number of fruits that have arrived.
void JuicerViewRenderer::ShowAmount(int amount, float duration) {
    // Divides as float, so that 3 of 4 fruits give 0.75 and not 0. A total of 0 counts as 1, to
    // avoid a division by zero.
    float fill = static_cast<float>(amount) / static_cast<float>(std::max(1, Data->TotalAmount()));
    // A fill that is still running would overwrite the new level.
    Tween::KillAll(*glassImage);
    if (duration > 0)
        TweenExtensions::DoFill(glassImage, fill, duration);
    else
        glassImage->fillAmount = fill;
}

void JuicerViewRenderer::OnFill() {
    CollectingViewRenderer::OnFill();
    Shake(capImage->Object(), 0.15f, 15, 90);
    AudioManager::Instance().PlaySfx("Level/juice_fill");
}
