#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "Engine/Templates/Template.h"
#include "Records/Rewards/Reward.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/SimplePageController.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"

class ApplicationHeader;
class LevelViewController;
struct GamePurchaseItem;

// Tells the player when the next life comes, and how to get lives now. If the player was about to start a
// level, the start popup opens again afterwards.
class MoreLivesPopup : public Popup {
public:
    Ref<Label> livesCountLabel, refillTimeLabel, refillCost, freeLivesCount, freeLivesText, startVideoText;
    Ref<SceneObject> freeLivesHolder, videoAdHolder, startVideoAdHolder, clickBlocker;
    Ref<LevelPopupSkinController> popupSkinController;
    Ref<PagedScroll> offerSnap;
    Ref<SceneObject> pageHolder;
    TemplateRef offerTemplate, pageTemplate;

    static Ref<MoreLivesPopup> Show(Ref<ApplicationHeader> applicationHeader, bool showStartLevelPopup, bool hasRefillFlow,
                                    Ref<LevelViewController> levelViewController, const std::vector<RewardType>& selectedPowerUps);

private:
    void Initialize();
    void RefreshTimer();
    void UpdateAdButtons();
    void ShowOffers();
    void ShowPage();
    void OnProductBought(const GamePurchaseItem& item, const Rewards& rewards);
    void OnBtnRefillClicked();
    void OnFreeLivesClicked();
    void OnBtnPlayAdClicked() { StartRoutine(WatchVideoAndPlay(false)); }
    void OnStartExtraCardAdClicked() { StartRoutine(WatchVideoAndPlay(true)); }
    Routine WatchVideoAndPlay(bool withExtraCard);
    void GoBack();

    Ref<ApplicationHeader> _header;
    Ref<LevelViewController> _levelViewController;  // the level that was given up; empty on the home screen
    std::vector<RewardType> _selectedPowerUps;
    std::vector<Ref<SimplePageController>> _pageControllers;
    bool _showStartLevelPopup = false;  // after this popup, because the player was about to start a level
    bool _hasRefillFlow = false;        // lives that are bought for coins fly to the heart in the header
    bool _hasBought = false;            // something for real money
};
