#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"

class IMiniGame;

// The bar of a game, and the gift at its end. It tells in its own time what the player has long got. It lies on the popup itself:
// what it hides may hold all else.
class MiniGameMilestoneBar : public Component {
public:
    Ref<Slider> milestoneSlider;
    Ref<Label> progressLabel;
    Ref<SceneObject> milestoneIcon;  // where points land
    Ref<AtlasImage> milestoneGift;
    Ref<RawImage> flyoutImage;  // dims the popup while a gift opens
    bool roundsUp = false;      // while the bar fills; otherwise down
    std::string rewardsTerm;    // above what was in a gift
    std::string tooltipTerm;    // says how many points are missing

    void Initialize(const IMiniGame& game);  // shows how it stands
    // Points fly from there to the sign of the bar.
    Routine FlyPoint(Ref<SceneObject> from, float power, float duration);
    Routine Fill(int points, int needed, float duration);
    // The gift jumps to the middle and shows what was in it. Then it is the next one's turn, with an empty bar.
    Routine OpenGift(Rewards rewards, int nextMilestone);

private:
    void ShowPoints(int points, int needed);
    void ShowGift(int milestone);
    Ref<SceneObject> MakeCopy(std::string_view sprite, const SceneObject& of, const SceneObject& at);
    void OnGiftClicked();
    void OnProgressClicked();

    const IMiniGame* _game = nullptr;
};
