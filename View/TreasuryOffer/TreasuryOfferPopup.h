#pragma once

#include "Engine/Templates/Template.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/TreasuryOffer/TreasuryMilestoneBar.h"
#include "View/TreasuryOffer/TreasuryOfferRenderer.h"

// Shows the next gifts of the trail. When the player takes one, the others move up and another one appears. The template
// decides where they lie: in a list, or along a path on holidays.
class TreasuryOfferPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> remainingTimeLabel;
    Ref<TreasuryMilestoneBar> milestoneBar;
    TemplateRef slotTemplate;
    std::vector<Ref<SceneObject>> positions;  // of the gifts, the next one first
    Ref<SceneObject> newEntryPosition;  // where further gifts of a path come from; empty for a list, in which they appear in their place
    float moveTime = 0.4f, moveDelay = 0;     // seconds that a move takes, and from one gift's move to the next

    static Ref<TreasuryOfferPopup> Show();

protected:
    void OnStart() override;
    void OnClose() override;
    virtual void Appear();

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

// The trail for holidays. Its beach covers the home screen, which is hidden meanwhile.
class HolidayOfferPopup : public TreasuryOfferPopup {
private:
    void Appear() override;
    void OnClose() override;
};

class TreasuryOfferController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { TreasuryOfferPopup::Show(); }
};
