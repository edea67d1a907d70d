#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Streak/StreakRewardRenderer.h"

class StreakAction;
class StreakController;
struct StreakSnapshot;

// A slot of the streak bar: empty, or with a card in the colour of the played card that has filled the slot.
class LevelStreakCardRenderer : public Component {
public:
    Ref<AtlasImage> emptyImage, cardImage;

    void Show(std::string_view cardSprite);

private:
    bool _hadColor = false;  // the slot is filled
};

// The bar of a streak, with a slot for each card that must be played in a row, and the reward for them. If IsNextCard, the cards must be
// drawn instead. A full bar stays visible until its whole reward is on its way.
class StreakViewController : public LevelPart {
public:
    Ref<AtlasImage> background, rewardPad;
    Ref<SceneObject> streakList;
    Ref<StreakRewardRenderer> reward;
    TemplateRef slot;
    bool IsNextCard = false;

    StreakController& Streak() const;
    Vector3 CurrentRewardPosition() const;  // where the rewards start to fly
    Ref<LevelStreakCardRenderer> MomsGiftSlot() const { return _momsGiftSlot; }
    static Ref<StreakViewController> Of(LevelViewController& level, const StreakController& streak);

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnClick();
    void FillGiftSlot();  // does nothing if Mom's Gift fills no slot

private:
    void ShowSlots(const StreakSnapshot& snapshot);
    void ShowReward();
    void ShowPicture(StreakRewardType type, const CardSettingsInfo* surprise);
    Ref<LevelStreakCardRenderer> CreateSlot();

    Ref<LevelViewController> _levelViewController;
    std::vector<Ref<LevelStreakCardRenderer>> _slots;
    Ref<LevelStreakCardRenderer> _momsGiftSlot;  // the first slot, which Mom's Gift can fill
    List<StreakAction*> _unfinishedRewards;
    int _shownReward = -1;
};
