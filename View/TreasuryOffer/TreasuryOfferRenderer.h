#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Layout/LayoutElement.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"
#include "Features/TreasuryOffer/CardTreasuryOffer.h"
#include "Utility/Event.h"
#include "View/Common/VideoAdImageController.h"

// A gift of the Thimble Trail, with its price.
class TreasuryOfferRenderer : public Component {
public:
    Ref<AtlasImage> backgroundImage, innerImage;
    int skins = 3;  // number of looks that alternate from gift to gift; 0: always the template's look
    Ref<CustomGridLayoutGroup> rewardsHolder;
    std::vector<float> rewardSizes{144};  // cell size for a single reward, for two and so on; the last value is also for more
    Ref<AtlasImage> buyButtonHolder;
    Ref<Label> priceLabel;
    Ref<SceneObject> coinIcon;
    Ref<VideoAdImageController> videoAdIcon;
    Ref<LayoutElement> lockIcon;
    Ref<SceneObject> chain;  // shown while the gift is locked
    Ref<SceneObject> checkImage;
    Ref<SceneObject> milestonePointsHolder;
    Ref<Label> milestonePointsLabel;

    Event<> OnBuy{"a gift of the trail is tapped"};

    void Initialize(int place, const TreasurySlot& slot, bool isLocked, bool hasMilestonePoints);
    int Place() const { return _place; }
    const TreasurySlot& Slot() const { return _slot; }

    void UpdatePrice();
    void Unlock();
    void RefuseToOpen();  // tells the player to take the previous gift first
    Tween MoveTo(Ref<SceneObject> place, float duration);

    // Lets the rewards rise, as children of flyingHolder. From then on this gift only waits to be removed.
    void ShowBuyAnimation(Ref<SceneObject> flyingHolder);
    bool IsClaimed() const { return _isClaimed; }

private:
    void UpdateSkin();
    void ShowRewards();
    void UpdateLock();
    void OnClick() { OnBuy.Raise(); }

    int _place = 0;
    TreasurySlot _slot;
    std::vector<Ref<class RewardRenderer>> _rewards;
    bool _isLocked = false, _isClaimed = false;
};
