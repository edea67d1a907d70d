#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Templates/Template.h"
#include "Features/RewardRoad/RewardRoadModel.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Rewards/UnseenGifts.h"

// A gift of the road with its tickets; a video or a skip-it opens the next one.
class RewardRoadRenderer : public Component {
public:
    Ref<SceneObject> lockIcon, skipItIcon, videoAdIcon, checkImage, rewardsHolder, buyButtonHolder;
    Event<> OnClicked{"card of the road tapped"};

    void Initialize(const RewardRoadMilestone& milestone);
    int32_t Index() const { return _index; }
    void Refresh();  // after a skip-it came or went, or the one before it was taken

    // The gift rises, below `source`.
    void ShowCompletedAnimation(Ref<SceneObject> source);
    Ref<SceneObject> TicketImage() const;  // none: it has none

private:
    void Show(Ref<SceneObject> icon, bool isShown);
    void OnClick();

    int32_t _index = 0;
    Ref<RewardRenderer> _reward, _tickets;
    bool _isTaken = false;
};

// The road: up to six cards, and the bar with the tickets.
class RewardRoadPopup : public Popup, public IHandleCollectionRewards {
public:
    TemplateRef cardTemplate;
    std::vector<Ref<SceneObject>> positions;  // of the cards, the next one first
    Ref<SceneObject> newEntryPosition, slotHolder, progressBarTicket, grandPrizeIcon;
    Ref<Label> remainingTimeLabel, ticketProgress, skipItAmount;
    Ref<Slider> ticketSlider;

    static Ref<RewardRoadPopup> Show();

private:
    void OnStart() override;
    void OnClose() override { _unseen.Show(); }
    void ShowTime();
    void UpdateSkipIts();
    void ShowTickets(int32_t tickets);
    Ref<RewardRoadRenderer> AddCard(int relativeIndex);

    void OnClicked(Ref<RewardRoadRenderer> card);
    Routine Take(Ref<RewardRoadRenderer> card);
    Routine FlyTicket(Ref<SceneObject> ticket);
    Routine MoveUp();

    void OnGrandPrizeClicked();
    void OnSkipItClicked();

    int64_t _endTimestamp = 0;
    int32_t _shownTickets = 0;
    std::vector<Ref<RewardRoadRenderer>> _cards;  // as they lie there
    UnseenGifts _unseen;
    RunningRoutine _taking;
};

// The clapperboard beside the room.
class RewardRoadEntryController : public TimedOfferButton {
private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { RewardRoadPopup::Show(); }
};
