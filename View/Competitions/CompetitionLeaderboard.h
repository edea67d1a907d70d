#pragma once

#include "Engine/Text/Label.h"
#include "Model/Competitions/Competition.h"
#include "View/Competitions/CompetitionPrizeView.h"
#include "View/Leaderboards/PinnedRow.h"
#include "View/Popup/Popup.h"

// The leaderboard of a competition. The list is empty until the server has answered or the request has failed. After the end of the
// competition the popup shows the result, and a button that collects the prize replaces the close button.
//
//     Ref<SolitaireCupLeaderboardPopup> SolitaireCupLeaderboardPopup::Show() {
//         return Open<SolitaireCupLeaderboardPopup>("UI/Popup/HomeScreen/SolitaireCupLeaderboardPopup", SolitaireCupModel::Instance());
//     }
//
// The template decides how rows and prizes look.
class CompetitionLeaderboard : public Popup {
public:
    Ref<Spool> usersList;  // a scrolling list, which only creates the rows that are visible; Rows() returns its items
    Ref<PinnedRow> pinnedRow;
    Ref<AtlasImage> positionHeader;  // the player's place: a rosette for the first three
    Ref<Label> timerLabel, positionHeaderLabel, claimButtonTitle;
    Ref<SceneObject> claimButtonHolder, loadingCircle, activeHeaderHolder, finishHeaderHolder, btnClose;
    Ref<SceneObject> btnInfo;  // empty if there is nothing to explain
    Ref<CompetitionPrizeView> headerPrize;
    float roomForButton = 110;  // space for the button below the last row of a result
    bool mirrorsChest = false;  // mirrors the chest that opens when the prize is collected

    const CompetitionRecord& Record() const { return *_record; }  // the record that the popup shows

protected:
    template <class T>
    static Ref<T> Open(std::string_view path, Competition& event) {
        if (!event.IsJoined())
            return {};
        auto popup = FromTemplate<T>(path);
        popup->_event = &event;
        popup->_record = event.Record();
        return popup;
    }

    // For a leaderboard that doesn't belong to a Competition and has no prize. It must override Fetch(), FindLatestRecord() and IsOver().
    template <class T>
    static Ref<T> Open(std::string_view path, std::shared_ptr<const CompetitionRecord> record) {
        auto popup = FromTemplate<T>(path);
        popup->_record = std::move(record);
        return popup;
    }
    virtual Routine Fetch() { return _event->FetchLeaderboards(); }
    virtual std::shared_ptr<const CompetitionRecord> FindLatestRecord() const { return _event->Record(); }
    virtual bool IsOver() const { return _event->IsFinished(); }

    bool HasContent() const override { return _record != nullptr; }
    void OnStart() override;
    virtual void PinOwnRow() { pinnedRow->PinMe(); }
    virtual void UpdateHeader();
    virtual std::vector<std::any> Rows() const;  // pointers into the record; by default one for each player
    virtual void ShowExplanation() {}  // called by the info button
    struct Result {
        int32_t position = -1;  // 0 is the first place; -1 if the player has no place
        CompetitionPrize prize;
    };
    virtual Result FindOwnResult() const;  // the place and prize that the header of the result shows
    void UpdateList();

private:
    bool HasUnconfirmedResult() const;  // true after the competition, until the player collects the prize or taps "Continue"
    Routine Load();
    void DelayCloseButton();  // so that it doesn't flash before the button for the prize replaces it
    void UpdateButtons();
    void OnSecondPassed();
    void SlideIn(SceneObject& object, float delay);
    void OnClaimClicked();
    void OnInfoClicked();

    Competition* _event = nullptr;
    std::shared_ptr<const CompetitionRecord> _record;
    RunningRoutine _loading;
    bool _isResultLoaded = false;
};
