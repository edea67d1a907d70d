#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Shop/FirstBuyContainer.h"
#include "View/Shop/ShopProductRenderer.h"

struct SpecialOfferWrapper;

// Sells an offer of several rewards: the best one large, the others beside it. What a template has no room for is empty.
class ShopOfferRenderer : public ShopProductRenderer {
public:
    Ref<SceneObject> mainRewardHolder, unlimitedRewards, unlimitedRewards2, timer;
    Ref<CustomGridLayoutGroup> itemsRewards;
    Ref<AtlasImage> background, bannerImage;
    Ref<Label> title, priceLabel, bannerText, timerLabel;
    Ref<FirstBuyContainer> firstBuy;
    TemplateRef mainCoins;  // cell for coins that are the best reward
    Ref<Label> mainAmount;  // amount of the best reward, in templates that already contain its picture
    Vector2 unlimitedSize{160, 160};
    Vector2 smallCellSize;  // if there are more than mostLargeCells rewards; zero: as large as fewer
    uint32_t mostLargeCells = 4;
    Vector2 cellSizeOfTwo;  // for one or two rewards without unlimited ones beside them; zero: as large as more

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
