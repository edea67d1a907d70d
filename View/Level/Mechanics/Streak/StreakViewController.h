#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Streak/StreakRewardRenderer.h"

class StreakAction;
class StreakController;
struct StreakSnapshot;

// One slot of a streak bar: empty, or a card in its colour.
class LevelStreakCardRenderer : public Component {
public:
    Ref<AtlasImage> emptyImage, cardImage;

    void Show(std::string_view sprite);  // none: empty

private:
    bool _hadColor = false;
};

// The bar of a streak, as it is now; but a full one stays until all that it pays is on its way.
class StreakViewController : public LevelPart {
public:
    Ref<AtlasImage> background, rewardPad;
    Ref<SceneObject> streakList;
    Ref<StreakRewardRenderer> reward;
    TemplateRef slot;
    bool IsNextCard = false;

    StreakController& Streak() const;
    Vector3 CurrentRewardPosition() const;  // where its rewards start from
    Ref<LevelStreakCardRenderer> MomsGiftSlot() const { return _momsGiftSlot; }
    static Ref<StreakViewController> Of(LevelViewController& level, const StreakController& streak);

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnClick();
    void FillGiftSlot();  // if it has one

private:
    void ShowSlots(const StreakSnapshot& snapshot);
    void ShowReward();
    void ShowPicture(StreakRewardType type, const CardSettingsInfo* surprise);
    Ref<LevelStreakCardRenderer> CreateSlot();

    Ref<LevelViewController> _levelViewController;
    std::vector<Ref<LevelStreakCardRenderer>> _slots;
    Ref<LevelStreakCardRenderer> _momsGiftSlot;  // the first, when the gift spares the player a card
    List<StreakAction*> _paying;
    int _shownReward = -1;
};
