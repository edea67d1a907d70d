#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/LiveEvents/MiniGameMilestone.h"
#include "View/Popup/Popup.h"

class IMiniGame;

// Lists all gifts of a mini game with their contents, the last gift on top. Shows which gifts the player has and which one comes next.
class MiniGameMilestonesInfoPopup : public Popup {
public:
    Ref<Label> lblTime, title, lblProgress;
    Ref<Slider> sliderProgress;
    Ref<AtlasImage> currencyImage, chestImage;
    Ref<SceneObject> rewardHolder;  // for games that show a single reward itself instead of a chest; otherwise empty
    Ref<Spool> lstMilestones;

    static Ref<MiniGameMilestonesInfoPopup> Show(const IMiniGame& game);
    static Ref<MiniGameMilestonesInfoPopup> ShowTreasuryOffer(const IMiniGame& game);
    static Ref<MiniGameMilestonesInfoPopup> ShowHappyMeal(const IMiniGame& game);

protected:
    static Ref<MiniGameMilestonesInfoPopup> Open(std::string_view path, const IMiniGame& game);
    bool HasContent() const override { return _miniGame; }
    void OnStart() override;

private:
    void UpdateTime();
    void UpdateMilestoneList();
    void OnChestImageClicked();

    const IMiniGame* _miniGame = nullptr;
};

// The data of a row: one gift of a game.
struct OneMilestoneData {
    const IMiniGame* Owner = nullptr;
    MiniGameMilestone Milestone;
    int number = 0;  // from 1
    bool isFirst = false, isLast = false;
};

class MiniGameMilestoneRenderer : public SpoolRenderer {
public:
    Ref<Label> lblIndex;
    Ref<AtlasImage> chestImage, bgPosition;
    Ref<SceneObject> imgCheck, imgLock, topVertSeparator, topBottomSeparator, btnTooltip, rewardHolder;
    Ref<SceneObject> currentPositionParticles;

    // Shows the gift as a chest, in `chest`. If it is a single reward and the game has ForceShowExactOneReward, shows that reward in
    // `holder` instead.
    static void ShowGift(const IMiniGame& game, const MiniGameMilestone& milestone, int index, AtlasImage& chest, SceneObject& holder);

protected:
    virtual void OnRewardClicked();

private:
    void OnDataChanged() override;
};
