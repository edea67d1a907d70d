#pragma once

#include "Engine/Templates/Template.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/TreasuryOffer/TreasuryMilestoneBar.h"
#include "View/TreasuryOffer/TreasuryOfferRenderer.h"

// The next gifts of the trail. One is taken, the others move up, and a further one comes. The template says where they lie: in a
// list, or along a path on holidays.
class TreasuryOfferPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> remainingTimeLabel;
    Ref<TreasuryMilestoneBar> milestoneBar;
    TemplateRef slotTemplate;
    std::vector<Ref<SceneObject>> positions;  // of the gifts, the next one first
    Ref<SceneObject> newEntryPosition;        // of a path: from where further gifts come. In a list they appear in their place
    float moveTime = 0.4f, moveDelay = 0;     // seconds to the next place, and from one gift to the other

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
    std::vector<Ref<TreasuryOfferRenderer>> _slots;  // as they lie there; the first ones may be taken already
    Rewards _packs;  // with album pieces, that came among the gifts
};

// The beach covers home, which rests below it.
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
