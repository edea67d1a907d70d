#pragma once

#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"

enum class CardColor : int32_t;

// The card of the Favorite Color, and what multiplies its points for a while.
class CardMasteryMilestoneRenderer : public Component {
public:
    Ref<AtlasImage> rewardImage;
    Ref<SceneObject> cardsBonusHolder, amountHolder;  // the second: how long yet; not everywhere
    Ref<Label> cardsBonusLabel, amountLabel;

    void Show(CardColor colour, int multiplier);  // 1: none
};

// How far the player has come with the Favorite Color, and all its gifts.
class CardsMasteryInfoPopup : public MiniGameMilestonesInfoPopup {
public:
    Ref<CardMasteryMilestoneRenderer> cardImage;

    // Nothing once the event is over.
    static void Show(bool fadeIn);

private:
    void OnStart() override;
    void UpdateBonus();
    void OnBtnInfoClicked();
};

// A gift; a tap tells what is in a chest, and of others how to get them.
class OneCardsMasteryMilestoneInfoRenderer : public MiniGameMilestoneRenderer {
private:
    void OnRewardClicked() override;
};

// Says which colour counts. From the info popup it leads back there.
class CardsMasteryStartPopup : public Popup {
public:
    Ref<Label> description;
    Ref<AtlasImage> cardImage;

    static Ref<CardsMasteryStartPopup> Show(bool fromInfo);

private:
    void OnClose() override;
    void OnPlayClick();

    bool _fromInfo = false, _clickedPlay = false;
};
