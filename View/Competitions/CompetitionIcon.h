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

    // Shows the news of a competition on the home screen. After the end of the competition, opens the result. After a won level, lets the
    // points fly to the icon. Invites a player who doesn't know the competition yet, then asks for a name.
    static Routine HomeScreenFlow(Ref<HomeScreenController> home, LevelOutcome outcome, Ref<CompetitionIcon> icon);
    template <class Icon>  // HomeScreenFlow() in the form that HOME_STEP needs (HomeOrder.h)
    static Routine ShowAtHome(Ref<HomeScreenController> home, LevelOutcome outcome) {
        return HomeScreenFlow(home, outcome, home->icons->FindAll<Icon>(true).front());
    }

protected:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Event().ShowPreview(); }
    void OnClick() override;

    virtual Competition& Event() const = 0;
    // Returns false if another icon shows the current event: a competition may be of two kinds, with an icon for each.
    virtual bool ShowsCurrentEvent() const { return true; }
    virtual void OpenLeaderboard() = 0;
    virtual void OpenInvitation() = 0;
    virtual Routine ShowPoints(LevelOutcome outcome);  // by default, one picture flies for each point of the last level
    virtual int32_t ShownPosition() const { return Event().Position(); }  // 0 is the first place; -1 if the player has no place

    virtual Routine Invite();

private:
    static Routine ShowResult(Ref<HomeScreenController> home, LevelOutcome outcome, Ref<CompetitionIcon> icon);
};
