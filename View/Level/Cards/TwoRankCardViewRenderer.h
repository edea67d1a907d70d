#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// A card with a second rank. A new face fades in slowly, so that both can be read.
class TwoRankCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> otherRankImage;
    std::vector<Ref<AtlasImage>> images;  // all that fade and turn into question marks

    void SetQuestionMark(CardColor color) override;
    void AnimateToQuestionMark(float delay) override;
};
