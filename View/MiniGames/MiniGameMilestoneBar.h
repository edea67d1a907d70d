#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"

class IMiniGame;

// The progress bar of a mini game, with the next gift at its end. The bar only animates points and gifts; the player already has them. Put
// it on the root object of the popup, because it hides the popup's mainHolder while it shows a gift.
class MiniGameMilestoneBar : public Component {
public:
    Ref<Slider> milestoneSlider;
    Ref<Label> progressLabel;
    Ref<SceneObject> milestoneIcon;  // where points land
    Ref<AtlasImage> milestoneGift;
    Ref<RawImage> flyoutImage;  // dims the popup while a gift opens
    bool roundsUp = false;  // rounds the number up instead of down while the bar fills
    std::string rewardsTerm;  // title of the popup with the contents of a gift
    std::string tooltipTerm;  // tells how many points are missing

    void Initialize(const IMiniGame& game);  // shows the current points and gift
    // Lets a point fly from `from` to milestoneIcon.
    Routine FlyPoint(Ref<SceneObject> from, float jumpHeight, float duration);
    Routine Fill(int points, int needed, float duration);
    // Lets the gift jump to the middle and shows its contents. Afterwards the bar is empty and has the next gift.
    Routine OpenGift(Rewards rewards, int nextMilestone);

private:
    void ShowPoints(int points, int needed);
    void ShowGift(int milestone);
    Ref<SceneObject> MakeCopy(std::string_view sprite, const SceneObject& sizeSource, const SceneObject& positionSource);
    void OnGiftClicked();
    void OnProgressClicked();

    const IMiniGame* _game = nullptr;
};
