#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// The ordinary card: a rank and its suit.
class RegularCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallSuitImage;

    void SetProperImages() override;
    void SetQuestionMark(CardColor color) override;
    void AnimateRankChanges(float delay) override;
    void AnimateToQuestionMark(float delay) override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;

private:
    void WipeRank(float delay, Callback<> change);
    void ShowSuit(std::string_view sprite);
};
