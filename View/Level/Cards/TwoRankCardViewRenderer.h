#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// Base class for cards with two ranks. When these are hidden, the question marks fade in slowly.
class TwoRankCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> otherRankImage;
    std::vector<Ref<AtlasImage>> images;  // all images that can turn into question marks

    void SetQuestionMark(CardColor color) override;
    void AnimateToQuestionMark(float delay) override;
};
