#pragma once

#include "Engine/Text/Label.h"
#include "Records/Collection/PuzzleCollectionMsg.h"
#include "Utility/Event.h"
#include "View/Popup/Popup.h"

// A chest that the player can buy for shards (see CollectionCraftPopup). A tap on the chest shows what is inside.
class CollectionCraftChestRenderer : public Component {
public:
    Ref<AtlasImage> imgChest, imgBuy;
    Ref<Label> lblAmount;
    Event<const CollectionCraftChest&> OnBuyAction{"album chest bought"};

    void SetData(const CollectionCraftChest& craftSettings);
    void Refresh();

private:
    bool CanBuy() const;
    void OnChestClicked();
    void OnBuyClicked();

    CollectionCraftChest _craftSettings;
};

// Sells chests for shards, which the player gets for duplicate album pieces. Players know the shards as scraps.
class CollectionCraftPopup : public Popup {
public:
    std::vector<Ref<CollectionCraftChestRenderer>> chests;  // as many as an album may have, the cheapest first

    static Ref<CollectionCraftPopup> Show();

private:
    void OnStart() override;
    void Buy(const CollectionCraftChest& chest);
};
