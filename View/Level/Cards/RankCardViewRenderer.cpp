/*
 * Sets up a ranked card with its face hidden, and decides when ranks give way to question marks,
 * while subclasses do the drawing.
 */
#include "View/Level/Cards/RankCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/AnimationSettings.h"

COMPONENT(RankCardViewRenderer, TwoSidedCardViewRenderer, cardFront, mainNumberImage)

void RankCardViewRenderer::Initialize() {
    SetProperImages();
    faceHolder->SetActive(false);
    bool hasSpecialBack = Data && !Data->SettingsInfo.SpecialCardBack.empty();
    SetCardBack(hasSpecialBack ? Data->SettingsInfo.SpecialCardBack : "card_back");
    // Comes last, so effect views attach to a card that already has its images and back.
    PopulateEffects();
}

CardWithRank* RankCardViewRenderer::RankedCard() const {
    auto* card = Data ? Data->AsRanked() : nullptr;
    return card && card->RankInfo ? card : nullptr;
}

void RankCardViewRenderer::OnTurnedFaceUp() {
    auto& animations = AnimationSettings::Instance();
    // Scales just the face holder, because flights scale the card itself.
    Tween::ShakeScale(faceHolder, animations.revealStrength, animations.revealDuration,
                      {.swings = animations.revealVibrato, .randomness = animations.revealRandomness, .fades = false});
}

void RankCardViewRenderer::HideRank() {
    // Null without data, too, so one check covers both cases.
    auto* card = RankedCard();
    if (card && card->InTable())
        SetQuestionMark(card->GetCardColor().value_or(CardColor::Mixed));
}
