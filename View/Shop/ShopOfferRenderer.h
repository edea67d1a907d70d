#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Shop/FirstBuyContainer.h"
#include "View/Shop/ShopProductRenderer.h"

struct SpecialOfferWrapper;

// Sells an offer of several rewards. Shows the best one large, and the others beside it. References to parts that a template doesn't have
// are empty.
class ShopOfferRenderer : public ShopProductRenderer {
public:
    Ref<SceneObject> mainRewardHolder, unlimitedRewards, unlimitedRewards2, timer;
    Ref<CustomGridLayoutGroup> itemsRewards;
    Ref<AtlasImage> background, bannerImage;
    Ref<Label> title, priceLabel, bannerText, timerLabel;
    Ref<FirstBuyContainer> firstBuy;
    TemplateRef mainCoins;  // cell that is used if the best reward is coins
    Ref<Label> mainAmount;  // amount of the best reward, in templates that already contain its picture
    Vector2 unlimitedSize{160, 160};
    Vector2 smallCellSize;  // cell size for more than mostLargeCells rewards; zero: the usual size
    uint32_t mostLargeCells = 4;
    Vector2 cellSizeOfTwo;  // cell size for one or two rewards, if none with unlimited use is beside them; zero: the usual size

    void Initialize(const ShopOffer& shopOffer, PaymentReason paymentReason, int index);
    void Initialize(const SpecialOfferWrapper& special, PaymentReason paymentReason, int index);  // uses the theme of the special offer
    bool IsAvailable() const;

private:
    void ShowMainReward();
    void ShowRewards();
    void ShowUnlimited(Ref<SceneObject> holder, const Rewards& rewards);
    void ShowBanner();
    void Refresh();
    void OnClick();

    const ShopOffer* _offer = nullptr;  // the offer given to Initialize(), which must outlive this object
    int64_t _endTimestamp = 0;          // 0: no time limit
};
