#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/LiveEvents/MiniGameMilestone.h"
#include "View/Popup/Popup.h"

class IMiniGame;

// All gifts of a track, the last one on top: which the player has, which comes next, and what is in them.
class MiniGameMilestonesInfoPopup : public Popup {
public:
    Ref<Label> lblTime, title, lblProgress;
    Ref<Slider> sliderProgress;
    Ref<AtlasImage> currencyImage, chestImage;
    Ref<SceneObject> rewardHolder;  // where a track shows a single gift as itself, in place of the chest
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

// A gift of the track.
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

    // A single gift as itself, if the track wants that; otherwise the chest.
    static void ShowGift(const IMiniGame& game, const MiniGameMilestone& milestone, int index, AtlasImage& chest, SceneObject& holder);

protected:
    virtual void OnRewardClicked();

private:
    void OnDataChanged() override;
};
