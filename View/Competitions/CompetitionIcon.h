#pragma once

#include "Model/Competitions/Competition.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventIcon.h"

// A competition beside the room. Whoever takes part sees the own place on it.
class CompetitionIcon : public EventIcon {
public:
    Ref<SceneObject> positionHolder;
    Ref<Label> positionLabel;

    void Initialize();  // also shows it if its competition has come only now

    // What home does by itself: at the end it opens the result, after a won level the points fly, and whoever doesn't know the
    // competition yet is invited, then asked for a name.
    static Routine HomeScreenFlow(Ref<HomeScreenController> home, HomeNews news, Ref<CompetitionIcon> icon);
    template <class Icon>  // the same as a step of home (HomeOrder.h)
    static Routine ShowAtHome(Ref<HomeScreenController> home, HomeNews news) {
        return HomeScreenFlow(home, news, home->leftColumn->FindAllBelow<Icon>(true).front());
    }

protected:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Event().ShowPreview(); }
    void OnClick() override;

    virtual Competition& Event() const = 0;
    virtual bool IsItsTurn() const { return true; }  // two icons may share an event of two kinds
    virtual void OpenLeaderboard() = 0;
    virtual void OpenInvitation() = 0;
    virtual Routine ShowPoints(HomeNews news);                            // that the level brought; one flies for each
    virtual int32_t ShownPosition() const { return Event().Position(); }  // from 0; -1: none

    virtual Routine Invite();
};
