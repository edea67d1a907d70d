#pragma once

#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// Cards that show one rank.
class ICardRankView {
public:
    virtual void SetQuestionMark(CardColor color) = 0;  // in place of rank and suit
    virtual void SetProperImages() = 0;
    virtual void AnimateRankChanges(float delay) = 0;  // to what the card is now
    virtual void AnimateToQuestionMark(float delay) = 0;

protected:
    ~ICardRankView() = default;
};

// The ordinary card: a rank and its suit.
class RegularCardViewRenderer : public TwoSidedCardViewRenderer, public ICardRankView {
public:
    Ref<AtlasImage> cardFront, mainNumberImage, suitImage, smallSuitImage;

    void Initialize() override;
    void TriggerDataRefresh() override { SetProperImages(); }

    void SetQuestionMark(CardColor color) override;
    void SetProperImages() override;
    void AnimateRankChanges(float delay) override;
    void AnimateToQuestionMark(float delay) override;

private:
    void OnTurnedFaceUp() override;
    void WipeRank(float delay, Callback<> change);
    void ShowSuit(std::string_view sprite);
};
