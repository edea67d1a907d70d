#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/Canvas.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/RewardType.h"
#include "View/Level/LevelPart.h"

struct BoosterItem;
struct BoosterItemSettings;

// The button of one booster below the table. After a tap, the player chooses a card for the booster. If the player has none, the tap buys
// one first.
class LevelBoosterViewRenderer : public LevelPart {
public:
    RewardType deckCardType = RewardType::TrashCan;
    Ref<AtlasImage> boosterImg, bgPreview;
    Ref<ColourEffect> greyWhenLocked;
    Ref<Canvas> myCanvas;  // drawn above the dimming while the player chooses a card for this booster
    Ref<SceneObject> amountHolder, priceHolder, freeHolder, lockIcon, selectedVfx;
    Ref<Label> amountLabel, priceLabel;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    Ref<SceneObject> FindUsableTool() const override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnClick();

private:
    BoosterItem& Item() const;  // searched on each call, because the item's place in the wallet can change
    const BoosterItemSettings& Settings() const;
    bool HasFree() const;  // returns true if the player has a free use of the booster in this level
    bool IsOwnedOrFree() const;
    bool IsPlayable() const;
    bool Buy();
    bool ShouldHint(BaseUserAction& action) const;
    bool IsAnyBoosterRunning() const;

    Ref<LevelViewController> _levelViewController;
    RunningRoutine _hint;
};
