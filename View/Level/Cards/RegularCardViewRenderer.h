#pragma once

#include "View/Level/Cards/RankCardViewRenderer.h"

// The ordinary card: a rank and its suit.
class RegularCardViewRenderer : public RankCardViewRenderer {
public:
    Ref<AtlasImage> suitImage, smallSuitImage;

    // A card that belongs to no level, face down: it only shows a rank and turns over.
    static Ref<RegularCardViewRenderer> Make(Ref<SceneObject> holder);
    void ShowRank(const CardRankInfo& rank);

    void SetProperImages() override;
    void SetQuestionMark(CardColor color) override;
    void AnimateToQuestionMark(float delay) override;
    void ToggleNumberAndSuitIconVisibility(bool visible) override;

private:
    void ShowSuit(std::string_view sprite);
};
