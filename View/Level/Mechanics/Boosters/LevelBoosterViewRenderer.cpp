#include "View/Level/Mechanics/Boosters/LevelBoosterViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/Mechanics/Boosters/BoosterLogicController.h"
#include "GameMechanics/DeadEndCheck.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/BoosterSettings.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/ToolHint.h"
#include "View/Level/LevelSkin.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Boosters/SpecialCardInfoViewController.h"
#include "View/Tooltips/TooltipMessagePopup.h"

#include <algorithm>

COMPONENT(LevelBoosterViewRenderer, LevelPart, deckCardType, boosterImg, greyWhenLocked, myCanvas, amountHolder, amountLabel, priceHolder,
          priceLabel, freeHolder, lockIcon, bgPreview, selectedVfx, OnClick)

BoosterItem& LevelBoosterViewRenderer::Item() const { return *WalletModel::Instance().Booster(deckCardType); }
const BoosterItemSettings& LevelBoosterViewRenderer::Settings() const { return *Item().Settings(); }

bool LevelBoosterViewRenderer::HasFree() const {
    return _levelViewController->SolitaireEngine().Rule<BoosterLogicController>().HasFree(deckCardType);
}

bool LevelBoosterViewRenderer::IsOwnedOrFree() const { return HasFree() || Item().Amount > 0; }
bool LevelBoosterViewRenderer::IsPlayable() const { return Booster::Get(deckCardType).IsPlayable(_levelViewController->SolitaireEngine()); }

Ref<SceneObject> LevelBoosterViewRenderer::FindUsableTool() const {
    bool isUsable = !Item().IsLocked() && IsOwnedOrFree() && IsPlayable();
    return isUsable ? Ref<SceneObject>(boosterImg->Object()) : Ref<SceneObject>();
}

void LevelBoosterViewRenderer::Initialize(LevelViewController& level) {
    _levelViewController = level;
    if (!WalletModel::Instance().Booster(deckCardType) || !Item().Settings()) {
        Object().SetActive(false);
        throw std::runtime_error(Compose("no settings for the booster ", deckCardType));
    }
    WalletModel::Instance().WalletUpdated.Subscribe(*this, &LevelBoosterViewRenderer::UpdateView);
}

// The button shows a lock, a free use, how many of this booster the player has, or its price. While the player chooses a card for the
// booster, the level is dimmed, but the button stays bright.
void LevelBoosterViewRenderer::UpdateView() {
    auto& item = Item();
    bool isLocked = item.IsLocked();
    bool isFree = !isLocked && HasFree();
    bool isOwned = item.Amount > 0;
    // In a dead end, no booster can reach a card any more, and only an undo helps.
    bool isGrey = isLocked || DeadEndCheck::IsDeadEnd(_levelViewController->SolitaireEngine());
    greyWhenLocked->mode = isGrey ? ColourMode::Grayscale : ColourMode::None;
    lockIcon->SetActive(isLocked);
    freeHolder->SetActive(isFree);
    amountHolder->SetActive(!isLocked && !isFree && isOwned);
    priceHolder->SetActive(!isLocked && !isFree && !isOwned);
    amountLabel->SetText(std::to_string(item.Amount));
    priceLabel->SetText(ShopUtil::GetCoinAmountLabel(Settings().PricePerUnit));

    auto info = _levelViewController->FindPart<SpecialCardInfoViewController>();
    bool isSelected = info && info->ActiveBooster() == deckCardType;
    myCanvas->overrideSorting = isSelected;
    myCanvas->sortingOrder = SpecialCardInfoViewController::SortingOrderAboveDimming;
    bgPreview->SetSprite(isLocked ? "consumable_bg_locked" : LevelSkin::Of(_levelViewController->LevelConfig()).Sprite("consumable_bg"));
    bgPreview->Object().SetActive(!isSelected);
    selectedVfx->SetActive(isSelected);
}

// Lets the player choose a card for this booster. If the player has none, buys one first. Another tap cancels the choice.
void LevelBoosterViewRenderer::OnClick() {
    auto& item = Item();
    if (item.IsLocked()) {
        // UnlockLevel is a number of won levels, so the booster is unlocked in the level after them.
        auto firstLevel = std::to_string(Settings().UnlockLevel + 1);
        auto text =
            StringExtensions::SwapPlaceholders(Words::Translate("Boosters/booster_locked_description"), {firstLevel, item.LocalizedName()});
        TooltipMessagePopup::Show(Object(), TooltipPosition::Top, text);
        return;
    }

    auto info = _levelViewController->FindPart<SpecialCardInfoViewController>();
    if (info->Shown()) {
        info->Hide();
        return;
    }
    bool isLevelOver = _levelViewController->IsSettled();
    if (isLevelOver || !_levelViewController->AnimationIntroFinished || IsAnyBoosterRunning())
        return;
    if (!IsPlayable()) {  // the booster can't be used on any card now
        ToolHint::Refuse(boosterImg->Object());
        return;
    }

    if (!IsOwnedOrFree()) {
        bool isBought = Buy();
        if (!isBought)
            return;
    }
    info->Show(deckCardType);
}

bool LevelBoosterViewRenderer::IsAnyBoosterRunning() const {
    auto& moves = _levelViewController->ActiveActions();
    return std::any_of(moves.begin(), moves.end(), [](auto* move) { return dynamic_cast<BoosterAction*>(move); });
}

// Returns false if the player has too few coins, and opens the shop.
bool LevelBoosterViewRenderer::Buy() {
    auto& wallet = WalletModel::Instance();
    auto& item = Item();
    int64_t price = Settings().PricePerUnit;
    if (wallet.Coins() < price) {
        _levelViewController->OpenShop(item.GetPaymentReason());
        return false;
    }

    // The wallet takes the coins. The move costs nothing more: it lets the player undo the purchase, which returns the price.
    wallet.BuyBooster(item, 1, price, item.GetRewardSource());
    _levelViewController->ExecuteUserAction(_levelViewController->SolitaireEngine().Make<BuyBoosterAction>(deckCardType, price));
    return true;
}

// ---- Hint
// Animates the button if no card fits any more and the booster would help.

void LevelBoosterViewRenderer::OnAfterEndViewAction(BaseUserAction& action) {
    if (!_hint.IsRunning() && ShouldHint(action))
        _hint = StartRoutine(ToolHint::Play(boosterImg->Object(), 0.5f));
}

// Returns whether the booster would probably win the level: the stock is empty, no card fits, and as many cards are left on the table as
// this kind of booster can clear. `action` is the last move.
bool LevelBoosterViewRenderer::ShouldHint(BaseUserAction& action) const {
    auto& item = Item();
    auto& engine = _levelViewController->SolitaireEngine();
    auto* cardMove = action.AsCardAction();
    bool wasRefused = cardMove && !cardMove->Success();  // the player has tapped a card that doesn't fit, so nothing has changed
    if (wasRefused || item.IsLocked() || item.Amount <= 0 || !engine.StockController.IsStockEmpty())
        return false;

    auto* wasteCard = engine.WastePileController.GetTopItem();
    auto cards = engine.TableController.GetTableCards();
    int clearableCards = Settings().HintBoardCards;
    if (!wasteCard || static_cast<int>(cards.size()) != clearableCards)
        return false;

    auto openCards = std::count_if(cards.begin(), cards.end(), [](auto* card) { return card->IsOpen(); });
    return openCards >= Settings().MinOpenCards && !engine.IsThereAnyPlayableCardOnTable(*wasteCard);
}
