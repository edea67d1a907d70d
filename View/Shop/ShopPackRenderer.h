#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Shop/FirstBuyContainer.h"
#include "View/Shop/ShopProductRenderer.h"

struct GoldPack;
struct SkipItPack;

// Sells a pack of coins, or of skip-its, which replace videos.
class ShopPackRenderer : public ShopProductRenderer {
public:
    Ref<AtlasImage> image;
    Ref<Label> amountLabel, priceLabel;
    Ref<FirstBuyContainer> firstBuy;

    void Initialize(const GoldPack& pack, PaymentReason paymentReason, int index);
    void Initialize(const SkipItPack& pack, PaymentReason paymentReason);

private:
    template <class Pack>
    void Show(const Pack& pack, PaymentReason paymentReason);
    void OnClick() { Buy(_productId); }

    std::string _productId;
};

// Shows all packs of one kind, with a heading.
class ShopPacksHolder : public Component {
public:
    Ref<SceneObject> separator, packs;
    Ref<CanvasGroup> group;
    TemplateRef packTemplate;

    void ShowCoins(bool isBasic, bool hasHeading, PaymentReason paymentReason);  // isBasic: only the first three
    void ShowSkipIts(PaymentReason paymentReason);

private:
    Ref<ShopPackRenderer> AddPack();
};
