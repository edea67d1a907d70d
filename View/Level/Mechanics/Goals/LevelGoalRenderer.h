#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Rewards/ItemDisplayer.h"

struct LevelGoalKind;

// One goal of the level: its picture, and the number of things that are left to clear. When there are none left, shows a check mark.
class LevelGoalRenderer : public Component {
public:
    Ref<AtlasImage> icon;
    Ref<SceneObject> amountHolder;
    Ref<Label> lblAmount;
    Ref<SceneObject> checkHolder, imgCheck;
    Ref<ClipPlayer> completeVfx;

    virtual void Initialize(const LevelGoalKind& goal, float cellWidth);
    virtual void UpdateAmount(int amount);

private:
    void Celebrate();

    int _prevAmount = 0;
    float _newScale = 1;
};

// The goal of a bonus level: the coins that the player has earned.
class LevelBonusGoalRenderer : public LevelGoalRenderer {
public:
    Ref<AtlasImage> coinImage;
    Ref<ItemDisplayer> itemDisplayer;

    void Initialize(const LevelGoalKind&, float) override {}
    void UpdateAmount(int amount) override { itemDisplayer->SetCount(amount); }
};
