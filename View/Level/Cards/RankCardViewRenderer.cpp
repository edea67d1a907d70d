#include "View/Level/Cards/RankCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Settings/AnimationSettings.h"

COMPONENT(RankCardViewRenderer, TwoSidedCardViewRenderer, cardFront, mainNumberImage)

void RankCardViewRenderer::Initialize() {
    SetProperImages();
    faceHolder->SetActive(false);
    SetCardBack(Data && !Data->SettingsInfo.SpecialCardBack.empty() ? Data->SettingsInfo.SpecialCardBack : "card_back");
    PopulateEffects();
}

CardWithRank* RankCardViewRenderer::RankedCard() const {
    auto* card = Data ? Data->AsRanked() : nullptr;
    return card && card->RankInfo ? card : nullptr;
}

void RankCardViewRenderer::OnTurnedFaceUp() {
    auto& animations = AnimationSettings::Instance();
    Tween::ShakeScale(faceHolder, animations.revealStrength, animations.revealDuration,
                      {.swings = animations.revealVibrato, .stray = animations.revealRandomness, .fades = false});
}

// All fade out together and come back changed.
void RankCardViewRenderer::ChangeRank(float delay, float fadeIn, const std::vector<Ref<AtlasImage>>& images, Callback<> change) {
    for (auto& image : images) {
        Tween::KillAll(*image);
        auto fade = Tween::Sequence().On(*image);
        fade.AppendInterval(delay);
        fade.Append(TweenExtensions::DOSafeFade(image, 0, 0.2f));
        if (&image == &images.front())
            fade.AppendCallback(std::move(change));
        fade.Append(TweenExtensions::DOSafeFade(image, 1, fadeIn));
    }
}
