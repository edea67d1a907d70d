#include "View/Collection/MainScreen/CollectionCraftPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Utility/Log.h"
#include "View/Common/SolitaireUIExtensions.h"
#include "View/Common/Toast.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/RewardContainerTooltip.h"

COMPONENT(CollectionCraftChestRenderer, Component, imgChest, imgBuy, lblAmount, OnChestClicked, OnBuyClicked)
COMPONENT(CollectionCraftPopup, Popup, chests)

static CollectionModel& Album() { return CollectionModel::Instance(); }

void CollectionCraftChestRenderer::SetData(const CollectionCraftChest& craftSettings) {
    _craftSettings = craftSettings;
    lblAmount->SetText(Compose(craftSettings.price));
    Refresh();
}

void CollectionCraftChestRenderer::Refresh() { SolitaireUIExtensions::SetButtonState(*imgBuy, CanBuy()); }

bool CollectionCraftChestRenderer::CanBuy() const { return Album().Shards() >= _craftSettings.price; }

void CollectionCraftChestRenderer::OnChestClicked() {
    RewardContainerTooltip::ShowDefaultTooltip(_craftSettings.rewards, imgChest->Object(), TooltipPosition::Top);
}

void CollectionCraftChestRenderer::OnBuyClicked() {
    if (CanBuy())
        OnBuyAction.Raise(_craftSettings);
    else
        Toast::ShowTerm("Collection/not_enough_shards");
}

Ref<CollectionCraftPopup> CollectionCraftPopup::Show() {
    return FromTemplate<CollectionCraftPopup>("UI/Popup/Collection/CollectionCraftPopup");
}

// Offers chests for shards, which the player gets for pieces that were already in the album.
void CollectionCraftPopup::OnStart() {
    auto* album = Album().State();
    auto offeredChests = album ? album->Settings.craftSettings.chests : std::vector<CollectionCraftChest>();
    for (size_t i = 0; i < chests.size(); ++i) {
        bool isOffered = i < offeredChests.size();
        chests[i]->Object().SetActive(isOffered);
        if (!isOffered)
            continue;

        chests[i]->SetData(offeredChests[i]);
        chests[i]->OnBuyAction.Subscribe(*this, &CollectionCraftPopup::Buy);
        Album().OnCollectionUpdated.Subscribe(*chests[i], &CollectionCraftChestRenderer::Refresh);
    }
}

void CollectionCraftPopup::Buy(const CollectionCraftChest& chest) {
    auto rewards = Album().Craft(chest);
    Close();
    RewardsPopup::Show(rewards, {}, {.term = "", .animate = false});
}
