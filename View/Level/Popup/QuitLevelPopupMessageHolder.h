#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Common/BuyExtraCardsAmountController.h"

class LevelViewController;
enum class QuitReason : int32_t;

// Base class for the messages that QuitLevelPopup shows before a level is given up.
class QuitLevelPopupMessageHolder : public Component {
public:
    virtual bool ShouldShow(LevelViewController& level, QuitReason reason) const = 0;
    virtual void Show(LevelViewController& level) = 0;
};

// Says that giving up costs a life.
class QuitLevelLifeHolder : public QuitLevelPopupMessageHolder {
public:
    Ref<AtlasImage> image;
    Ref<Label> descriptionLocalized;

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;
};

// Says that the stock is empty, and offers more cards.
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

// Says which progress the player will lose, for example that of Mom's Gift. Names at most two losses, and prefers progress in events. The
// progress that a video can save is always named.
class QuitLevelMomsGiftMessageHolder : public QuitLevelPopupMessageHolder {
public:
    Ref<SceneObject> momImage, messageHolder, cardMastery, superCopter, walkingPath, zoveduzAdivev;
    Ref<AtlasImage> giftLevel, cardMasteryImage;
    Ref<Label> messageLocalized, cardMasteryPointsLabel, walkingPathProgress, zoveduzAdivevProgress;
    Ref<SceneObject> cardMasteryOffer;  // offers to save the points of CardsMastery and to give up; empty if the popup has no such offer

    bool ShouldShow(LevelViewController& level, QuitReason reason) const override;
    void Show(LevelViewController& level) override;
};
