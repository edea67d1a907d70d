#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Common/BuyExtraCardsAmountController.h"

class LevelViewController;
enum class QuitReason : int32_t;

// One thing that the player hears before a level is given up.
class QuitLevelPopupMessageHolder : public Component {
public:
    virtual bool ShouldShow(LevelViewController& level, QuitReason reason) const = 0;
    virtual void Show(LevelViewController& level) = 0;
};

// It costs a life.
class QuitLevelLifeHolder : public QuitLevelPopupMessageHolder {
public:
    Ref<AtlasImage> image;
    Ref<Label> descriptionLocalized;

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;
};

// The deck is empty, but there may be more cards.
class QuitLevelBuyExtraMovesHolder : public QuitLevelPopupMessageHolder {
public:
    Ref<SceneObject> messageHolder, extraCardsAmountHolder;
    Ref<Label> extraCardsAmountText, descriptionLocalized;
    Ref<BuyExtraCardsAmountController> extraCardsAmountController;

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;

private:
    Routine Reveal(int amount, bool hasWildcard);
};

// What wins in a row have earned is lost. Two such things are named at most: events first, but always what a video can save.
class QuitLevelMomsGiftMessageHolder : public QuitLevelPopupMessageHolder {
public:
    Ref<SceneObject> momImage, messageHolder, cardMastery, superCopter, walkingPath, zoveduzAdivev;
    Ref<AtlasImage> giftLevel, cardMasteryImage;
    Ref<Label> messageLocalized, cardMasteryPointsLabel, walkingPathProgress, zoveduzAdivevProgress;
    Ref<SceneObject> cardMasteryOffer;  // saves points by giving up, so it comes with this message; often there is none

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;
};
