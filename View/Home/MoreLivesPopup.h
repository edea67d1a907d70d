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

// Whoever has no life, or wants more, finds here when the next one comes and how to have one now. Where the player was about
// to start a level, the start popup comes back afterwards.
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
    void OnBtnPlayAdClicked() { StartRoutine(PlayForVideo(false)); }
    void OnStartExtraCardAdClicked() { StartRoutine(PlayForVideo(true)); }
    Routine PlayForVideo(bool withExtraCard);
    void GoBack();

    Ref<ApplicationHeader> _header;
    Ref<LevelViewController> _levelViewController;  // that was given up; none at home
    std::vector<RewardType> _selectedPowerUps;
    std::vector<Ref<SimplePageController>> _pageControllers;
    bool _showStartLevelPopup = false, _hasRefillFlow = false, _hasBought = false;
};
