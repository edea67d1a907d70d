#pragma once

#include "Engine/Templates/Template.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/TreasuryOffer/TreasuryMilestoneBar.h"
#include "View/TreasuryOffer/TreasuryOfferRenderer.h"

// Shows the next gifts of the Thimble Trail, an event in which the player takes or buys one gift after the other. When the player takes a
// gift, the others move up and another one appears. The template decides where the gifts lie: in a list, or along a path on holidays.
class TreasuryOfferPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> remainingTimeLabel;
    Ref<TreasuryMilestoneBar> milestoneBar;
    TemplateRef slotTemplate;
    std::vector<Ref<SceneObject>> positions;  // of the gifts, the next one first
    Ref<SceneObject> newEntryPosition;  // new gifts come from here along a path; empty for a list, where they appear in their place
    float moveTime = 0.4f, moveDelay = 0;     // seconds: how long each gift moves, and the delay from one gift to the next

    static Ref<TreasuryOfferPopup> Show();

protected:
    void OnStart() override;
    void OnClose() override;
    virtual void PlayOpeningAnimation();

private:
    void ShowTime();
    void UpdatePrices();

    void AddSlots();
    void MoveUp();
    Ref<TreasuryOfferRenderer> FindNextSlot() const;

    Routine Buy(Ref<TreasuryOfferRenderer> slot);
    void OnBought(int place, const Rewards& gifts);
    Routine ShowBought(Ref<TreasuryOfferRenderer> slot);
    void OpenPacks();

    int64_t _endTimestamp = 0;
    std::vector<Ref<TreasuryOfferRenderer>> _slots;  // in the order of `positions`; the first ones may be taken already
    Rewards _packs;  // album packs that were among the gifts
};

// The Thimble Trail for holidays. Shows a beach that covers the whole screen, so the home screen is hidden meanwhile.
class HolidayOfferPopup : public TreasuryOfferPopup {
private:
    void PlayOpeningAnimation() override;
    void OnClose() override;
};

class TreasuryOfferController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { TreasuryOfferPopup::Show(); }
};
