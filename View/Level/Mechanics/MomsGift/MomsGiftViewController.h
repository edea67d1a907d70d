#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RectMask.h"
#include "Engine/Scene/Canvas.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Level/LevelPart.h"

struct MomsGiftReward;

// One reward of Mom's Gift, with its amount.
class MomsGiftLevelRewardView : public Component {
public:
    Ref<AtlasImage> myImage;
    Ref<Label> amountLabel;
};

// Shows what Mom's Gift contains, before the first card is drawn. Then the rewards fly to their places: extra cards into the stock, a card
// into the first slot of the streak bar. A copter leaves the screen, because it only comes when the streak bar is full for the first time.
class MomsGiftViewController : public LevelPart {
public:
    Ref<SceneObject> rewardHolder;
    Ref<Graphic> background;
    Ref<FancyTitle> title;
    Ref<RectMask> titleMask;
    Ref<Canvas> flights;  // the canvas on which cards fly into the stock
    TemplateRef reward;

    void Initialize(LevelViewController& level) override;
    Routine ShowRewards();

private:
    Ref<MomsGiftLevelRewardView> Unwrap(const MomsGiftReward& gift);
    Routine SendGift(MomsGiftReward gift, Ref<MomsGiftLevelRewardView> view);
    Routine SendCards(Ref<MomsGiftLevelRewardView> view);
    Routine SendCopter(Ref<MomsGiftLevelRewardView> view);
    Routine SendStreakCard(Ref<MomsGiftLevelRewardView> view);

    Ref<LevelViewController> _levelViewController;
    int _flyingGiftCount = 0;
};
