#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/LiveEvents/MiniGameMilestone.h"
#include "View/Popup/Popup.h"

class IMiniGame;

// Lists all gifts of a game, the last one on top: which ones the player has, which one comes next, and what they contain.
class MiniGameMilestonesInfoPopup : public Popup {
public:
    Ref<Label> lblTime, title, lblProgress;
    Ref<Slider> sliderProgress;
    Ref<AtlasImage> currencyImage, chestImage;
    Ref<SceneObject> rewardHolder;  // for games that show a single gift itself instead of a chest; otherwise empty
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

    // Shows a single gift itself if the game wants that, otherwise a chest.
    static void ShowGift(const IMiniGame& game, const MiniGameMilestone& milestone, int index, AtlasImage& chest, SceneObject& holder);

protected:
    virtual void OnRewardClicked();

private:
    void OnDataChanged() override;
};
