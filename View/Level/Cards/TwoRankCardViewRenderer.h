#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// Base class for cards with two ranks. When the ranks are hidden, question marks slowly fade in instead.
class TwoRankCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> otherRankImage;
    std::vector<Ref<AtlasImage>> images;  // all images that can turn into question marks

    void SetQuestionMark(CardColor color) override;
    void AnimateToQuestionMark(float delay) override;
};
