#include "View/Level/Mechanics/Joker/JokerCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Joker/JokerCard.h"

COMPONENT(JokerCardViewRenderer, TwoSidedCardViewRenderer, colorJokerImage, suitImage, typeImage, colorJokerHolder, suitColorHolder)

void JokerCardViewRenderer::Initialize() {
    TriggerDataRefresh();
    faceHolder->SetActive(false);
    PopulateEffects();
}

// A joker fits all cards of a colour or of a suit. These two kinds consist of different images.
void JokerCardViewRenderer::TriggerDataRefresh() {
    auto filter = Data ? static_cast<JokerCard&>(*Data).JokerFilter() : CardFilter();
    bool isColorJoker = filter.IsColorFilter();
    colorJokerHolder->SetActive(isColorJoker);
    suitColorHolder->SetActive(!isColorJoker);

    if (isColorJoker) {
        colorJokerImage->SetSprite(SpriteOf(filter));
    } else {
        auto& smallImage = typeImage;  // the same picture once more, in the corner of the card
        suitImage->SetSprite(SpriteOf(filter));
        smallImage->SetSprite(SpriteOf(filter));
    }
}

const char* JokerCardViewRenderer::SpriteOf(const CardFilter& filter) {
    if (filter.IsColorFilter())
        return filter.TargetColor == CardColor::Red ? "joker_red" : "joker_black";
    constexpr const char* Suits[] = {"joker_diamonds", "joker_clubs", "joker_hearts", "joker_spades"};
    return Suits[static_cast<int>(filter.TargetSuit) - static_cast<int>(CardSuit::Diamonds)];
}
