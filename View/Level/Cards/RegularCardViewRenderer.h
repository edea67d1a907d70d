#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// View of an ordinary card, with a rank and a suit.
class RegularCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallSuitImage;

    // Creates a card that belongs to no level, face down. It can only show a rank and turn over.
    static Ref<RegularCardViewRenderer> Make(Ref<SceneObject> holder);
    void ShowRank(const CardRankInfo& rank);

    void SetProperImages() override;
    void SetQuestionMark(CardColor color) override;
    void AnimateToQuestionMark(float delay) override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;

private:
    void ShowSuit(std::string_view sprite);
};
