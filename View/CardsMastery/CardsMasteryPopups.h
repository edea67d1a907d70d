#pragma once

#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"

enum class CardColor : int32_t;

// A card in the colour that counts in the event Favorite Color, with the bonus that multiplies the event's points for some time.
class CardMasteryMilestoneRenderer : public Component {
public:
    Ref<AtlasImage> rewardImage;
    Ref<SceneObject> cardsBonusHolder, amountHolder;  // amountHolder shows the time that is left for the bonus; may be empty
    Ref<Label> cardsBonusLabel, amountLabel;

    void Show(CardColor colour, int multiplier);  // multiplier 1: no bonus
};

// Shows the player's progress in the event Favorite Color, and all gifts of the event.
class CardsMasteryInfoPopup : public MiniGameMilestonesInfoPopup {
public:
    Ref<CardMasteryMilestoneRenderer> cardImage;

    // Does nothing if the event is over.
    static void Show(bool fadeIn);

private:
    void OnStart() override;
    void UpdateBonus();
    void OnBtnInfoClicked();
};

// A row with a gift. A tap on a chest shows what is inside; a tap on another gift tells how to get it.
class OneCardsMasteryMilestoneInfoRenderer : public MiniGameMilestoneRenderer {
private:
    void OnRewardClicked() override;
};

// Tells the player which card colour counts. If fromInfo is true, CardsMasteryInfoPopup opens again when this popup is closed.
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
