#pragma once

#include "Model/Competitions/Competition.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventIcon.h"

// The icon of a competition on the home screen. Once the player takes part, it shows the player's place.
class CompetitionIcon : public EventIcon {
public:
    Ref<SceneObject> positionHolder;
    Ref<Label> positionLabel;

    void Initialize();  // also shows the icon if its competition has only just begun

    // What the home screen shows by itself. After the end of the competition it opens the result. After a won level, the points fly to the
    // icon. A player who doesn't know the competition yet is invited, then asked for a name.
    static Routine HomeScreenFlow(Ref<HomeScreenController> home, LevelOutcome outcome, Ref<CompetitionIcon> icon);
    template <class Icon>  // the same as a step of home (HomeOrder.h)
    static Routine ShowAtHome(Ref<HomeScreenController> home, LevelOutcome outcome) {
        return HomeScreenFlow(home, outcome, home->leftColumn->FindAllInSubtree<Icon>(true).front());
    }

protected:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Event().ShowPreview(); }
    void OnClick() override;

    virtual Competition& Event() const = 0;
    // False if another icon shows the event that is running: a competition may have two kinds.
    virtual bool IsItsTurn() const { return true; }
    virtual void OpenLeaderboard() = 0;
    virtual void OpenInvitation() = 0;
    virtual Routine ShowPoints(LevelOutcome outcome);  // points of the last level; a picture flies for each
    virtual int32_t ShownPosition() const { return Event().Position(); }  // from 0; -1 if the player has none

    virtual Routine Invite();
};
