#pragma once

#include "Engine/Layout/RowLayout.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "Records/Rewards/Reward.h"
#include "View/Popup/Popup.h"

class ApplicationHeader;
class LevelViewController;
enum class PaymentReason : int32_t;
struct GamePurchaseItem;
struct PiggyBankLevel;

enum class ShopItemFocus : uint8_t { None, SkipIt };  // what the shop scrolls to when it opens

// The shop. Begins with a short list for the current situation; "More offers" shows everything. In a level, the short list leaves out
// products that don't help there, and the level continues when the shop is closed.
class ShopPopup : public Popup {
public:
    Ref<ApplicationHeader> header;
    Ref<SceneObject> titleLabel, moreOffers;
    Ref<ScrollRect> productList;
    Ref<RowLayout> productHolder;
    Ref<CanvasGroup> productGroup;
    TemplateRef battlePassTemplate, dailyCoinsTemplate, specialOfferTemplate, piggyBankTemplate, offerTemplate, coinsTemplate,
        skipsTemplate;

    // paymentReason tells analytics what the player lacked. If the shop is already open, returns that popup.
    static Ref<ShopPopup> Show(PaymentReason paymentReason, ShopItemFocus focus = ShopItemFocus::None,
                               Ref<LevelViewController> levelViewController = {});
    bool IsInLevelShop() const { return static_cast<bool>(_levelViewController); }

private:
    void OnStart() override;
    void OnClose() override;
    void ShowProducts();
    void ShowBasicProducts();
    void ShowAllProducts();
    void OnMoreOffersClicked();
    Routine SlideIn();

    template <class Row>
    Ref<Row> AddRow(const TemplateRef& row);
    bool AddBattlePass();
    void AddDailyCoins();
    void AddSpecialOffer();
    void AddCoins(bool isBasic);
    void AddSkipIts();

    void OnProductBought(const GamePurchaseItem& item, const Rewards& rewards);
    void OnBoughtPass(const Rewards& rewards);
    void OnPigBought(const PiggyBankLevel& pig);
    void RemoveOldOffers();

    PaymentReason _paymentReason{};
    ShopItemFocus _focus = ShopItemFocus::None;
    Ref<LevelViewController> _levelViewController;
    Ref<SceneObject> _skipIts;
    bool _showsAll = false;
    RunningRoutine _slideIn;
};
