#pragma once

#include "Engine/Text/Label.h"
#include "Model/Competitions/Competition.h"
#include "View/Competitions/CompetitionPrizeView.h"
#include "View/Leaderboards/PinnedRow.h"
#include "View/Popup/Popup.h"

// Who stands where in a competition. The rows come when the server has answered, or can't. Once the competition is over this
// is its result, and "Collect" takes the close button's place.
//
//     Ref<SolitaireCupLeaderboardPopup> SolitaireCupLeaderboardPopup::Show() {
//         return Open<SolitaireCupLeaderboardPopup>("UI/Popup/HomeScreen/SolitaireCupLeaderboardPopup", SolitaireCupModel::Instance());
//     }
//
// What a row and a prize look like, the template says.
class CompetitionLeaderboard : public Popup {
public:
    Ref<Spool> usersList;
    Ref<PinnedRow> pinnedRow;
    Ref<AtlasImage> positionHeader;  // the own place: a rosette for the first three
    Ref<Label> timerLabel, positionHeaderLabel, claimButtonTitle;
    Ref<SceneObject> claimButtonHolder, loadingCircle, activeHeaderHolder, finishHeaderHolder, btnClose;
    Ref<SceneObject> btnInfo;  // only where there is something to be explained
    Ref<CompetitionPrizeView> headerPrize;
    float roomForButton = 110;  // below the last row of a result
    bool mirrorsChest = false;  // when it opens

    const CompetitionRecord& Record() const { return *_record; }  // the one that is shown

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

    // For what isn't a competition with a prize: then the three below say all of it.
    template <class T>
    static Ref<T> Open(std::string_view path, std::shared_ptr<const CompetitionRecord> record) {
        auto popup = FromTemplate<T>(path);
        popup->_record = std::move(record);
        return popup;
    }
    virtual Routine Fetch() { return _event->FetchLeaderboards(); }
    virtual std::shared_ptr<const CompetitionRecord> FindNews() const { return _event->Record(); }
    virtual bool IsOver() const { return _event->IsFinished(); }

    bool HasContent() const override { return _record != nullptr; }
    void OnStart() override;
    virtual void PinOwnRow() { pinnedRow->PinMe(); }
    virtual void UpdateHeader();
    virtual std::vector<std::any> Rows() const;  // they point into the record; players, unless somebody says otherwise
    virtual void Explain() {}  // at the info button
    struct Result {
        int32_t position = -1;  // from 0; -1: none
        CompetitionPrize prize;
    };
    virtual Result FindOwnResult() const;  // as the header shows it in the end
    void UpdateList();

private:
    bool IsResult() const;
    Routine Load();
    void HoldBackCross();
    void UpdateButtons();
    void OnSecond();
    void SlideIn(SceneObject& object, float delay);
    void OnClaimClicked();
    void OnInfoClicked();

    Competition* _event = nullptr;
    std::shared_ptr<const CompetitionRecord> _record;
    RunningRoutine _loading;
    bool _isResultLoaded = false;
};
