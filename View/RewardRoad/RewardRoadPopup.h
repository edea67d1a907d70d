#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Templates/Template.h"
#include "Features/RewardRoad/RewardRoadModel.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/Rewards/UnseenGifts.h"

// A card of the Reward Road with a gift and tickets. The player takes the next card by watching a video, or with a skip-it, which replaces
// the video.
class RewardRoadRenderer : public Component {
public:
    Ref<SceneObject> lockIcon, skipItIcon, videoAdIcon, checkImage, rewardsHolder, buyButtonHolder;
    Event<> OnClicked{"card of the road tapped"};

    void Initialize(const RewardRoadMilestone& milestone);
    int32_t Index() const { return _index; }
    void Refresh();  // call it when the number of skip-its has changed or the previous card was taken

    // Lets the gift rise and fade, as a child of `holder`.
    void ShowCompletedAnimation(Ref<SceneObject> holder);
    Ref<SceneObject> TicketImage() const;  // empty if the card has no tickets

private:
    void Show(Ref<SceneObject> icon, bool isShown);
    void OnClick();

    int32_t _index = 0;
    Ref<RewardRenderer> _reward, _tickets;
    bool _isClaimed = false;
};

// Shows the Reward Road, an event that gives gifts for videos: up to six cards with gifts, and the progress bar of the tickets.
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
    Routine ClaimCard(Ref<RewardRoadRenderer> card);
    Routine FlyTicket(Ref<SceneObject> ticket);
    Routine MoveUp();

    void OnGrandPrizeClicked();
    void OnSkipItClicked();

    int64_t _endTimestamp = 0;
    int32_t _shownTickets = 0;
    std::vector<Ref<RewardRoadRenderer>> _cards;  // in the order of `positions`
    UnseenGifts _unseen;
    RunningRoutine _claiming;
};

// The button on the home screen that opens the Reward Road, drawn as a clapperboard.
class RewardRoadEntryController : public TimedOfferButton {
private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { RewardRoadPopup::Show(); }
};
