#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/Canvas.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/RewardType.h"
#include "View/Level/LevelPart.h"

struct BoosterItem;
struct BoosterItemSettings;

// The button of one booster under the table: arms it, or buys one first.
class LevelBoosterViewRenderer : public LevelPart {
public:
    RewardType deckCardType = RewardType::TrashCan;
    Ref<AtlasImage> boosterImg, bgPreview;
    Ref<ColourEffect> greyWhenLocked;
    Ref<Canvas> myCanvas;  // above the dark while its booster is armed
    Ref<SceneObject> amountHolder, priceHolder, freeHolder, lockIcon, selectedVfx;
    Ref<Label> amountLabel, priceLabel;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    Ref<SceneObject> FindHelp() const override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnClick();

private:
    BoosterItem& Item() const;  // looked for each time: the purse may move it
    const BoosterItemSettings& Settings() const;
    bool HasFree() const;  // one use a level
    bool IsPaidFor() const;
    bool IsPlayable() const;
    bool Buy();
    bool ShouldHint(BaseUserAction& action) const;
    bool IsAnyBoosterAtWork() const;

    Ref<LevelViewController> _levelViewController;
    RunningRoutine _hint;
};
