#pragma once

#include "Engine/Lists/PagedScroll.h"
#include "Records/Rewards/Reward.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/SimplePageController.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"

class LevelViewController;
class ExtraCardsOfferRenderer;
class ExtraCoinVideoAdController;
class QuitLevelPopupMessageHolder;
class ShopBattlePassRenderer;
struct ExtraCardsOffer;
struct StoreTransaction;
enum class QuitReason : int32_t;

// Asks before a level is given up: because the player wants to stop, or because the deck is empty. What it costs is said one
// thing after the other; who has heard it all stands before the same level again.
class QuitLevelPopup : public Popup {
public:
    Ref<LevelPopupSkinController> popupSkinController;
    std::vector<Ref<QuitLevelPopupMessageHolder>> holders;
    Ref<SceneObject> btnPlayOn, playOnButtonCoinsIcon, playOnButtonExtraMovesIcon;  // with an empty deck
    Ref<Label> playOnPriceText;
    Ref<ExtraCardsOfferRenderer> extraCardsOffer;
    Ref<ShopBattlePassRenderer> battlePassLossOffer;
    Ref<PagedScroll> offerSnap;  // one of them at a time
    std::vector<Ref<SimplePageController>> pageControllers;
    Ref<SceneObject> offersHolder;
    Ref<ExtraCoinVideoAdController> extraCoinVideoAdController;
    bool slidesIn = false;  // from above; offers from below
    float roomForOffers = 160;  // how much higher all stands with them
    float quitHolderDelay = 0.1f, quitHolderMainDuration = 0.4f, quitHolderYOffset = -50, quitHolderPopDuration = 0.1f;

    static Ref<QuitLevelPopup> Show(LevelViewController& levelViewController, QuitReason quitReason);
    void GiveUp(bool leadsHome = false);  // whatever there would still be to say

private:
    void Initialize();
    void OnStart() override;
    void UpdatePlayOnButton();
    void ShowOffers();
    void OfferExtraCards(const ExtraCardsOffer& offer);
    void ShowPage();
    void OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards);
    void SlideIn(SceneObject& holder, float way);
    bool ForwardToNext();
    bool CanGiveUp() const;
    void OnExtraCoinsAdClicked();
    Routine SavePoints();
    void OnQuitClicked();
    void OnBtnCloseClicked();
    void OnPlayOnClicked();

    Ref<LevelViewController> _levelViewController;
    QuitReason _quitReason{};
    RunningRoutine _watching;
    int _index = -1;  // of the message that is shown
};
